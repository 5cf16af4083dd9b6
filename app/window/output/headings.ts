/** The headings by which the program knows result groups again, also in documents. */

/** What was typed into the grid. */
export const gridEdits = 'Grid edit';

export const openingOf = (dataset: string) => `Open Dataset: ${dataset}`;
