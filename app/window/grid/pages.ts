import type { ColumnProperties, ColumnsMessage, DataPage } from '../../shared/backend';
import { nameOf, sameColumns } from '../datasets/columns';
import { type OpenDataset, openDatasets } from '../datasets/openDatasets';
import { hideBusyIndicator } from '../frame/busy';
import { closeModal } from '../frame/closeModal';
import { dataColumns, keepEdit, numberWidth, redrawRows } from './dataGrid';
import { refreshDataset, settlePages } from './fetchRows';
import { noteVariables, openTab, showSize } from './tabs';

/** R describes a dataset, which may be a new one. Its rows are asked for at once. */
export function showColumns(message: ColumnsMessage) {
  closeModal();
  const dataset = openDatasets.get(message.name);
  if (!dataset) return openTab(message);
  updateColumns(dataset, message.cols);
  refreshDataset();
}

/** Rows have come. They never open a dataset: one that was closed meanwhile stays closed. */
export function showDataPage({ message }: DataPage) {
  const dataset = openDatasets.get(message.name);
  if (dataset) {
    updateColumns(dataset, message.cols);
    if (message.df) placeRows(dataset, message);
    showSize();
    settlePages(dataset, dataset.pagesDue - 1);
  }
  hideBusyIndicator();
}

function placeRows(dataset: OpenDataset, page: DataPage['message']) {
  const { rows, dataGrid } = dataset;
  const before = rows.length;
  const changed = rows.place(page);
  if (!before) dataGrid.setColumns(dataColumns(dataset.columns, rows));
  else if (numberWidth(rows.length) !== numberWidth(before)) rebuildColumns(dataset);
  if (rows.length !== before) keepEdit(dataGrid, () => dataGrid.updateRowCount());
  redrawRows(dataGrid, changed);
}

/** Builds columns anew only when R describes them otherwise than before. */
function updateColumns(dataset: OpenDataset, columns: ColumnProperties[]) {
  if (sameColumns(dataset.columns, columns)) return;
  dataset.rows.realign(dataset.columns.map(nameOf), columns.map(nameOf));
  dataset.columns = columns;
  rebuildColumns(dataset);
  dataset.variableGrid?.updateRowCount();
  dataset.variableGrid?.invalidate();
  noteVariables(dataset);
}

function rebuildColumns({ dataGrid, columns, rows }: OpenDataset) {
  keepEdit(dataGrid, () => dataGrid.setColumns(dataColumns(columns, rows, dataGrid.getColumns())));
}
