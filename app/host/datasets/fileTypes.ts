import type { FileFilter } from '../../shared/desktop';

const filters = (types: [name: string, ...extensions: string[]][]): FileFilter[] =>
  types.map(([name, ...extensions]) => ({ name, extensions }));

const lesserFormats: [string, string][] = [
  ['PSV', 'psv'],
  ['TSV', 'tsv'],
  ['CSVY', 'csvy'],
  ['ZSAV', 'zsav'],
  ['XPT', 'xpt'],
  ['RDA', 'rda'],
  ['RDS', 'rds'],
  ['DBF', 'dbf'],
  ['ARFF', 'arff'],
  ['FEATHER', 'feather'],
  ['FST', 'fst'],
  ['JSON', 'json'],
  ['MAT', 'mat'],
  ['ODS', 'ods'],
  ['HTML', 'html'],
  ['XML', 'xml'],
  ['YML', 'yml'],
  ['PARQUET', 'parquet'],
  ['PZFX', 'pzfx'],
  ['CSV.GZ', 'csv.gz'],
];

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
