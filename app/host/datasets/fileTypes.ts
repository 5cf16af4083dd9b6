import type { FileFilter } from '../../shared/desktop';

const filters = (types: [name: string, ...extensions: string[]][]): FileFilter[] =>
  types.map(([name, ...extensions]) => ({ name, extensions }));

const lesserFormats =
  'psv tsv csvy zsav xpt rda rds dbf arff feather fst json mat ods html xml yml parquet pzfx csv.gz'
    .split(' ')
    .map((extension): [string, string] => [extension.toUpperCase(), extension]);

const openFormats = filters([
  ['CSV', 'csv'],
  ['DAT', 'dat'],
  ['Excel', 'xlsx', 'xls'],
  ['RData', 'RData'],
  ['SAS', 'sas7bdat'],
  ['SPSS', 'sav'],
  ['STATA', 'dta'],
  ...lesserFormats,
  ['Kivora', 'Kmd'],
  ['R Script', 'R'],
]);

export const openFilters: FileFilter[] = [
  { name: 'All', extensions: openFormats.flatMap(({ extensions }) => extensions) },
  ...openFormats,
];

export const saveFilters = filters([
  ['R Object', 'RData'],
  ['Comma separated', 'csv'],
  ['Excel 2007-2010', 'xlsx'],
  ['SAS', 'sas7bdat'],
  ['SPSS', 'sav'],
  ['STATA', 'dta'],
  ...lesserFormats,
]);

/** The name for a new file of the same type as another, or of what people write in its place. */
export function nameLike(file: string, name: string): string {
  const like = file
    .toLowerCase()
    .replace(/\.xls$/, '.xlsx')
    .replace(/\.(txt|dat)$/, '.csv');
  const extensions = saveFilters.flatMap(({ extensions }) => extensions);
  const same = extensions.find((extension) => like.endsWith(`.${extension.toLowerCase()}`));
  return same ? `${name}.${same}` : name;
}
