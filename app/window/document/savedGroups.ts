/** What an output tab holds, apart from its looks: the same for every kind of file. */
export interface SavedGroup {
  title: string;
  /** The state of the dialog that made the group. */
  dialog?: Record<string, unknown>;
  rows: SavedRow[];
}

export interface SavedRow {
  /** The cell's text: a fenced chunk of code, or Markdown. */
  code: string;
  results: SavedResult[];
  /** How the row stands in the window; documents hold only what is finished. */
  state?: {
    id: string;
    /** The cell waits for its first run. */
    isNew: boolean;
    /** The cell is shown. */
    open: boolean;
    /** What the text has become since it was run. */
    draft?: string;
    /** Results are still to come. */
    runs: boolean;
  };
}

/** What R printed, or anything else as markup that needs no other file. */
export type SavedResult = ({ text: string } | { markup: string }) & {
  /** How much width it needs; known in a page only. */
  width?: number;
};

export const fence = '```';

export const isChunk = (code: string) => code.startsWith(fence);

/** A cell's text as it stands among others: a line of its code that looks like a fence does not end the chunk. */
export function apart(cell: string): string {
  const [, head = '', code = ''] = /^```(\{.*\}\n)([\s\S]*\n)```\s*$/.exec(cell) ?? [];
  const fences = code.match(/^\s*`{3,}/gm);
  if (!fences) return cell;
  const longer = '`'.repeat(Math.max(...fences.map((found) => found.trim().length)) + 1);
  return longer + head + code + longer;
}
