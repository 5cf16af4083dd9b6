import type { CsvOptions } from '../../shared/backend';

/** The surest ones first: a comma may also stand in numbers, a blank in texts. */
const separators = ['\t', ';', ',', ' '];

/** How a text file of columns seems to be written; nothing where its first lines don't tell. */
export function guessCsvOptions(firstLines: string): Pick<CsvOptions, 'csv_sep' | 'delim'> | undefined {
  const lines = firstLines
    .replace(/"[^"]*"/g, 'quoted')
    .split(/\r?\n/)
    .filter(Boolean);
  const csv_sep = separators.find((separator) => {
    const [columns = 0, ...others] = lines.map((line) => line.split(separator).length);
    return columns > 1 && others.every((count) => count === columns);
  });
  if (!csv_sep) return undefined;
  const hasCommas = lines.some((line) => line.split(csv_sep).some((cell) => /^\s*-?\d+,\d+\s*$/.test(cell)));
  return { csv_sep, delim: hasCommas ? ',' : '.' };
}
