import { nameOf } from '../datasets/columns';
import { chosen, chosenDataset, type OpenDataset } from '../datasets/openDatasets';
import { mostColumns } from './dataGrid';

/** Writes the variables' names on the panes and their number below them. */
export function noteVariables(dataset: OpenDataset) {
  const names = dataset.columns.map(nameOf).join('|||');
  for (const pane of [dataset.dataPane, dataset.variablePane]) pane.setAttribute('variables', names);
  showStatus();
}

/** Says below the grid how large the chosen dataset is, and in the footer whether it is split. */
export function showStatus() {
  const write = (id: string, text: string) => {
    (document.getElementById(id) as HTMLElement).textContent = text;
  };
  const count = (number: number, what: string) =>
    `${number.toLocaleString('en')} ${what}${number === 1 ? '' : 's'}`;
  const dataset = chosenDataset();
  write('splitmode', dataset?.split.join(', ') || 'OFF');
  // Of a sheet, most cells are no part of the dataset.
  if (!dataset || dataset.blank) return write('datasetSize', '');
  const { rows, columns } = dataset;
  const partly = columns.length > mostColumns && !chosen.variables;
  const shown = partly ? ` (the first ${mostColumns.toLocaleString('en')} are shown)` : '';
  write('datasetSize', `${count(rows.length, 'row')} · ${count(columns.length, 'variable')}${shown}`);
}
