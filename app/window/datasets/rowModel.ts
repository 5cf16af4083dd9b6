import type { DataPage } from '../../shared/backend';

/** The texts of a row's cells, in column order. */
export type Row = string[];

/** Beyond this many cells, rows seen long ago are given back; they are fetched again when they are wanted. */
const cellLimit = 5_000_000;

/** The rows of a page and the place of the first one, counted from 0. */
export function readPage({ df = [], cols, fromidx }: DataPage['message']): { first: number; rows: Row[] } {
  const rows = cols.length === 1 ? df : df.slice(1);
  return { first: Math.max(0, fromidx - 1), rows };
}

/** As many rows as the dataset has, of which those that have been sent are there. */
export class RowModel {
  length = 0;
  private readonly rows = new Map<number, Row>();

  getLength = (): number => this.length;
  getItem = (place: number): Row | undefined => this.rows.get(place);
  getItemMetadata = () => null;

  /** Takes in a page and gives the places whose rows are not as they were. */
  place(page: DataPage['message']): number[] {
    const { first, rows } = readPage(page);
    const changed: number[] = [];
    if (this.rows.size * page.cols.length > cellLimit) this.rows.clear();
    for (const [index, row] of rows.entries()) {
      const place = first + index;
      if (sameTexts(this.rows.get(place), row)) continue;
      this.rows.set(place, row);
      changed.push(place);
    }
    if (page.rowcount < this.length) {
      for (const place of this.rows.keys()) if (place >= page.rowcount) this.rows.delete(place);
    }
    this.length = page.rowcount;
    return changed;
  }

  /** Keeps the cells under their variables when these move; what is new stays empty until it is sent. */
  realign(before: string[], after: string[]) {
    const sources = after.map((name) => before.indexOf(name));
    for (const [place, row] of this.rows) {
      this.rows.set(
        place,
        sources.map((source) => row[source] ?? ''),
      );
    }
  }

  /** The texts of a column in the first rows, as far as these are there. */
  firstTexts(column: number): string[] {
    return Array.from(
      { length: Math.min(30, this.length) },
      (_, place) => this.rows.get(place)?.[column] ?? '',
    );
  }

  hasValues(): boolean {
    for (const row of this.rows.values()) if (row.some((cell) => cell !== '')) return true;
    return false;
  }
}

export function sameTexts(before: string[] | undefined, after: string[] | undefined): boolean {
  if (before === after) return true;
  return !!before && before.length === after?.length && before.every((text, index) => text === after[index]);
}
