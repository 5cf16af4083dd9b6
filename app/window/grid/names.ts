import { replaceUnsupportedCharForJQ } from '../frame/ids';

/** The stem of a dataset's page ids: names that differ only in the characters left out get stems of their own. */
export function idStem(name: string, isTaken: (stem: string) => boolean): string {
  const stem = replaceUnsupportedCharForJQ(name);
  let unique = stem;
  for (let number = 2; isTaken(unique); number++) unique = `${stem}_${number}`;
  return unique;
}
