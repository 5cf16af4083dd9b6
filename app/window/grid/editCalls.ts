import { rName, rString } from '../../shared/rText';

/** The R calls that the grid's edits and menus send. */

const single = (text: string) => rString(text, "'");
const listOf = (labels: string[], write: (text: string) => string) =>
  `c(${labels.map((label) => write(label)).join(',')})`;

export const isMissing = (text?: string) => text === undefined || text.trim() === '' || text === '<NA>';

type Text = string | undefined;

/** Types texts into rows of variables; a single text is for all rows. Rows count from 0, here and below. */
export function editCells(dataset: string, cells: [variable: string, texts: Text[]][], rows: number[]) {
  const [[variable, [text]] = ['', []], ...others] = cells;
  const [row = 0, ...further] = rows;
  return others.length || further.length
    ? editBlock(dataset, cells, rows)
    : editCell(dataset, variable, row, text);
}

/** Without a value the cell becomes missing. */
function editCell(dataset: string, variable: string, row: number, value?: string): string {
  const data = isMissing(value) ? '' : `colceldata=${single(value ?? '')}, `;
  return `KivoEditDatagrid(colname=${single(variable)}, ${data}rowindex=${row}, dataSetNameOrIndex=${single(dataset)})`;
}

function editBlock(dataset: string, cells: [variable: string, texts: Text[]][], rows: number[]): string {
  const [first = 0] = rows;
  const inTurn = rows.every((row, index) => row === first + index);
  const places = inTurn ? `${first}:${first + rows.length - 1}` : `c(${rows})`;
  const texts = cells.map(([variable, column]) => {
    const written = column.map((text = '') => (isMissing(text) ? 'NA' : rString(text)));
    return `${rName(variable)} = ${written.length === 1 ? written : `c(${written.join(', ')})`}`;
  });
  return `KivoEditBlock(list(${texts.join(', ')}), rowindex = ${places}, dataSetNameOrIndex = ${rString(dataset)})`;
}

export const renameVariable = (dataset: string, variable: string, name: string) =>
  `KivosetColProp(colNameOrIndex=${rString(variable)}, propertyName="Name", propertyValue=${rString(name)}, ` +
  `dataSetNameOrIndex=${rString(dataset)})`;

/** Labels pair by place: one without an old label is added, one without a new label is dropped. */
export function changeLevels(dataset: string, variable: string, before: string[], after: string[]): string {
  const length = Math.max(before.length, after.length);
  const filled = (labels: string[]) =>
    listOf([...labels, ...Array<string>(length - labels.length).fill('')], rString);
  return (
    `KivoChangeLevels(colNameOrIndex=${rString(variable)}, oldLevels=${filled(before)}, ` +
    `newLevels=${filled(after)}, dataSetNameOrIndex=${rString(dataset)})`
  );
}

export const addLevels = (dataset: string, variable: string, levels: string[], sorted = false) =>
  `KivoAddLevels(colNameOrIndex=${single(variable)}, newLevels= ${listOf(levels, single)}, ` +
  `dataSetNameOrIndex=${single(dataset)}${sorted ? ', sorted=TRUE' : ''})`;

export const insertRow = (dataset: string, row: number, cells: number) =>
  `KivoAddNewDatagridRowAR(rowdata=${listOf(Array<string>(cells).fill(''), single)}, rowindex=${row}, ` +
  `dataSetNameOrIndex=${single(dataset)})`;

export const deleteRow = (dataset: string, row: number) =>
  `KivoRemoveDatagridRow(rowindex= ${row}, dataSetNameOrIndex= ${single(dataset)})`;

export const convertVariable = (dataset: string, variable: string, to: 'Factor' | 'String' | 'Numeric') =>
  `KivoMakeColumn${to}(colNameOrIndex=${rString(variable)}, dataSetNameOrIndex=${rString(dataset)})`;

export const newVariables = {
  Date: ['POSIXct', '%Y-%m-%d'],
  DateTime: ['POSIXct', '%Y-%m-%d %H:%M:%S'],
  Numeric: ['double', 'Not Applicable'],
  Character: ['character', 'Not Applicable'],
  Factor: ['factor', '%m/%d/%y'],
} as const;
export type NewVariable = keyof typeof newVariables;

/** `position` counts from 1. */
export function insertVariable(dataset: string, name: string, kind: NewVariable, position: number): string {
  const [type, format] = newVariables[kind];
  return `KivoAddVarRow(${single(name)}, '${type}', '.', ${position}, '${format}', ${single(dataset)})`;
}

export const deleteVariable = (dataset: string, variable: string) =>
  `KivoRemoveVarRow(delcolname=${single(variable)}, dataSetNameOrIndex=${single(dataset)})`;
