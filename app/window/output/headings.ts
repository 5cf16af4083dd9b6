import { rString } from '../../shared/rText';

/** The headings of result groups. By some the program knows them again, also in documents. */

/** What was typed into the grid. */
export const gridEdits = 'Grid edit';

/** Says also which dataset something is about: of many that are alike, each gives the same kind of results. */
export const ofDataset = (title: string, dataset: string) => `${title}: ${dataset}`;

export const openingOf = (dataset: string) => ofDataset('Open Dataset', dataset);

/** A dataset that a report makes anew: from its file, from what was typed, or from the dataset that was saved as this one. */
export interface Remade {
  dataset: string;
  from: 'file' | 'typing' | 'dataset';
}

/** What the code below a heading makes anew. */
export function remadeBelow(heading: string, code: string): Remade | undefined {
  const typed = /^KivoRepeatEdits\("(.+)", "blank"/m.exec(code)?.[1];
  if (typed) return { dataset: typed, from: 'typing' };
  if (!heading.startsWith(openingOf(''))) return undefined;
  const dataset = heading.slice(openingOf('').length);
  const saved = /^# Saved as .*(\n.+ <- )?/m.exec(code);
  if (!saved) return { dataset, from: 'file' };
  // Saved under its own name, it is what the code above has made of it.
  return saved[1] ? { dataset, from: 'dataset' } : undefined;
}

/** The dataset that such code reads from its file. */
export function readBelow(heading: string, code: string): string | undefined {
  const made = remadeBelow(heading, code);
  return made?.from === 'file' ? made.dataset : undefined;
}

/** What stands below the heading of a dataset: R's code for the file, and the call that shows it. */
export const openingCode = (code: string, dataset: string) => `${code}\nKivoLoadRefresh(${rString(dataset)})`;

/** Whether the program has written what stands below a heading. */
export const isWritten = (heading: string) => heading === gridEdits || heading.startsWith(openingOf(''));
