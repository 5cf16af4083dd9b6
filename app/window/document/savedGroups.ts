/** What an output tab holds, apart from its looks: the same for every kind of file. */
export interface SavedGroup {
  title: string;
  /** The state of the dialog that made the group. */
  dialog?: Record<string, unknown>;
  rows: SavedRow[];
}

export interface SavedRow {
  /** The cell's text: a fenced chunk of code, or Markdown. Empty when the cell is gone. */
  code: string;
  results: SavedResult[];
}

/** What R printed, or anything else as markup that needs no other file. */
export type SavedResult = { text: string } | { markup: string };

export const fence = '```';

export const isChunk = (code: string) => code.startsWith(fence);
