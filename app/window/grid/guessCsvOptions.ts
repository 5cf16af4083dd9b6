import type { CsvOptions } from '../../shared/backend';

/** The surest ones first: a comma may also stand in numbers, a blank in texts. */
const separators = ['\t', ';', '|', ',', ' '];

/** How many columns most lines have, and which share of the lines that is; several blanks in a row count as one. */
function usualColumns(lines: string[], separator: string) {
  const counts = lines.map((line) => line.trim().split(separator === ' ' ? / +/ : separator).length);
  const columns = Math.max(
    ...counts.filter((count) => 2 * counts.filter((one) => one === count).length > lines.length),
  );
  return { columns, share: counts.filter((count) => count === columns).length / lines.length };
}

/** How a text file of columns seems to be written; nothing where its first lines don't tell. */
export function guessCsvOptions(firstLines: string): Pick<CsvOptions, 'csv_sep' | 'delim'> | undefined {
  const lines = firstLines
    .replace(/"[^"]*"/g, 'quoted')
    .split(/\r?\n/)
    .filter(Boolean);
  const found = separators
    .map((csv_sep) => ({ csv_sep, ...usualColumns(lines, csv_sep) }))
    .filter(({ columns }) => columns > 1);
  // A line may lack a value, or have a comma too many.
  const { csv_sep } = found.find(({ share }) => share === 1) ?? found[0] ?? {};
  if (!csv_sep) return undefined;
  const hasCommas = lines.some((line) => line.split(csv_sep).some((cell) => /^\s*-?\d+,\d+\s*$/.test(cell)));
  return { csv_sep, delim: hasCommas ? ',' : '.' };
}
