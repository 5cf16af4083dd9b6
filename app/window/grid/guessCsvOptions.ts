import type { CsvOptions } from '../../shared/backend';

/** The surest ones first: a comma may also stand in numbers, a blank in texts. */
const separators = ['\t', ';', '|', ',', ' '];

/** The longest run of lines with the same number of columns. Offices put a title above it and notes below. */
function findTable(lines: string[], separator: string): string[][] {
  const rows = lines.map((line) => line.trim().split(separator === ' ' ? / +/ : separator));
  let table: string[][] = [];
  for (let start = 0, end = 0; start < rows.length; start = end) {
    const columns = rows[start]?.length ?? 0;
    while (rows[end]?.length === columns) end += 1;
    if (columns > 1 && end - start > table.length) table = rows.slice(start, end);
  }
  // Sentences have words, too.
  const alike = rows.filter(({ length }) => length === table[0]?.length).length;
  return separator === ' ' && 2 * alike <= rows.length ? [] : table;
}

/** A number with a decimal comma or with points for millions, or what stands for such a one in quotes. */
const decimalComma = /^\s*(-?[\d.]*\d,(\d{1,2}|\d{4,})|-?\d{1,3}(\.\d{3}){2,}|decimal)\s*$/;

/** How a text file of columns seems to be written; nothing where its first lines don't tell. */
export function guessCsvOptions(firstLines: string): Pick<CsvOptions, 'csv_sep' | 'delim'> | undefined {
  const lines = firstLines
    .replace(/"([^"]*)"/g, (_, text) => (decimalComma.test(text) ? 'decimal' : 'quoted'))
    .split(/\r\n?|\n/)
    .filter(Boolean);
  const tables = separators.map((csv_sep) => ({ csv_sep, rows: findTable(lines, csv_sep) }));
  const most = Math.max(...tables.map(({ rows }) => rows.length));
  const table = tables.find(({ rows }) => rows.length === most);
  if (!table || most < Math.min(lines.length, 2)) return undefined;
  const has = (form: RegExp) => table.rows.flat().some((cell) => form.test(cell));
  // With three digits behind it, a comma may as well mark thousands.
  const hasCommas = has(decimalComma) || (has(/^\s*-?\d+,\d{3}\s*$/) && !has(/^\s*-?\d+\.\d+\s*$/));
  return { csv_sep: table.csv_sep, delim: hasCommas && table.csv_sep !== ',' ? ',' : '.' };
}
