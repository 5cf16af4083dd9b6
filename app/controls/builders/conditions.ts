import { outsideTexts } from '../../shared/rText';

/** A row of the conditional builder as its value and its results hold it. */
export type ConditionRow = { switch: string; case: string } | { else: string };

/** The rows of a remembered or given value; anything else in it is left out. */
export function readConditions(text: unknown): ConditionRow[] {
  let rows: unknown;
  try {
    rows = JSON.parse(String(text));
  } catch {
    return [];
  }
  if (!Array.isArray(rows)) return [];
  return rows.flatMap((row): ConditionRow[] => {
    if (typeof row?.switch === 'string') return [{ switch: row.switch, case: String(row.case ?? '') }];
    return typeof row?.else === 'string' ? [{ else: row.else }] : [];
  });
}

/** The rows as one R expression: an `ifelse` inside the other, the first condition outermost. */
export function nestConditions(rows: ConditionRow[]): string {
  const conditions = rows.filter((row) => 'switch' in row);
  const otherwise = rows.find((row) => 'else' in row)?.else ?? 'NA';
  const opened = conditions.map((row) => `ifelse(${row.switch}, ${row.case},\n  `);
  return opened.join('') + otherwise + ')'.repeat(conditions.length);
}

/** A cell's text after `piece` went in at `at`, with runs of blanks between words made one; the cursor stands behind the piece. */
export function insertPiece(text: string, at: number, piece: string): { text: string; cursor: number } {
  const collapse = (code: string) => outsideTexts(code, (part) => part.replace(/ {2,}/g, ' '));
  const before = text.slice(0, at) + piece;
  return { text: collapse(before + text.slice(at)), cursor: collapse(before).length };
}

/** Where something dropped at a place of a text goes in: behind the name that it would tear apart. */
export function behindName(text: string, at: number): number {
  const rest = /(?<=[\p{L}\p{N}._])[\p{L}\p{N}._]+/uy;
  rest.lastIndex = at;
  return rest.test(text) ? rest.lastIndex : at;
}
