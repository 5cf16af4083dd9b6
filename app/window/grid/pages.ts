import type { Columns, DataPage } from '../../shared/backend';
import { nameOf } from '../datasets/columns';
import type { OpenDataset } from '../datasets/openDatasets';
import { dataColumns, numberWidth, redrawRows } from './dataGrid';
import { keepPlaces } from './keepPlaces';
import { noteVariables, showStatus } from './status';

/**
 * Shows rows that have come, and in them what was typed since they were asked for. `arrived` tells whether others have
 * moved meanwhile.
 */
export function showPage(dataset: OpenDataset, page: DataPage, arrived: (page: DataPage) => boolean) {
  const { rows, picks, dataGrid } = dataset;
  dataset.layout = page.layout;
  dataset.version = page.version;
  keepPlaces(dataset, () => {
    const haveMoved = arrived(page);
    updateColumns(dataset, page);
    const before = rows.length;
    const names = dataset.columns.map(nameOf);
    const typed = picks
      .typedSince()
      .map(({ row, variable, text }) => [row.shown(), names.indexOf(variable.shown() ?? ''), text] as const);
    const changed = rows.place(page, haveMoved, typed);
    if (!before) dataGrid.setColumns(dataColumns(dataset.columns, rows));
    else if (numberWidth(rows.length) !== numberWidth(before)) rebuildColumns(dataset);
    if (rows.length !== before) dataGrid.updateRowCount();
    redrawRows(dataGrid, changed);
  });
  showStatus();
}

/** Shows variables that R has described. */
export const showVariables = (dataset: OpenDataset, described: Columns) =>
  keepPlaces(dataset, () => updateColumns(dataset, described));

/** Builds columns anew only when R describes them otherwise than before. */
function updateColumns(dataset: OpenDataset, { cols: columns, analysed }: Partial<Columns>) {
  if (!columns) return;
  dataset.analysed = analysed;
  if (JSON.stringify(dataset.columns) === JSON.stringify(columns)) return;
  dataset.rows.realign(dataset.columns.map(nameOf), columns.map(nameOf));
  dataset.columns = columns;
  rebuildColumns(dataset);
  dataset.variableGrid?.updateRowCount();
  dataset.variableGrid?.invalidate();
  noteVariables(dataset);
}

function rebuildColumns({ dataGrid, columns, rows }: OpenDataset) {
  // The grid would look for the column of an open cell among the new ones.
  dataGrid.getEditorLock().cancelCurrentEdit();
  dataGrid.setColumns(dataColumns(columns, rows, dataGrid.getColumns()));
}
