import { replaceUnsupportedCharForJQ } from '../frame/ids';

/** The first of "stem1", "stem2", … that is still free. */
export function firstFree(stem: string, taken: string[]): string {
  const names = new Set(taken);
  let number = 1;
  while (names.has(stem + number)) number++;
  return stem + number;
}

/** The stem of a dataset's page ids: names that differ only in the characters left out get stems of their own. */
export function idStem(name: string, isTaken: (stem: string) => boolean): string {
  const stem = replaceUnsupportedCharForJQ(name);
  let unique = stem;
  for (let number = 2; isTaken(unique); number++) unique = `${stem}_${number}`;
  return unique;
}
