import type { ColumnProperties, DataPage } from '../../shared/backend';
import { nameOf, sameColumns } from '../datasets/columns';
import type { OpenDataset } from '../datasets/openDatasets';
import { dataColumns, keepEdit, numberWidth, redrawRows } from './dataGrid';
import { noteVariables, showStatus } from './status';

/** Shows rows that have come. `place` puts them among the others, and gives the places that look otherwise now. */
export function showPage(dataset: OpenDataset, page: DataPage, place: (page: DataPage) => number[]) {
  dataset.layout = page.layout;
  dataset.version = page.version;
  if (page.cols) updateColumns(dataset, page.cols);
  const { rows, dataGrid } = dataset;
  const before = rows.length;
  const changed = place(page);
  if (!before) dataGrid.setColumns(dataColumns(dataset.columns, rows));
  else if (numberWidth(rows.length) !== numberWidth(before)) rebuildColumns(dataset);
  if (rows.length !== before) keepEdit(dataGrid, () => dataGrid.updateRowCount());
  redrawRows(dataGrid, changed);
  showStatus();
}

/** Builds columns anew only when R describes them otherwise than before. */
export function updateColumns(dataset: OpenDataset, columns: ColumnProperties[]) {
  if (sameColumns(dataset.columns, columns)) return;
  dataset.rows.realign(dataset.columns.map(nameOf), columns.map(nameOf));
  dataset.columns = columns;
  rebuildColumns(dataset);
  const { variableGrid } = dataset;
  if (variableGrid)
    keepEdit(variableGrid, () => {
      variableGrid.updateRowCount();
      variableGrid.invalidate();
    });
  noteVariables(dataset);
}

function rebuildColumns({ dataGrid, columns, rows }: OpenDataset) {
  keepEdit(dataGrid, () => dataGrid.setColumns(dataColumns(columns, rows, dataGrid.getColumns())));
}
