import { getActiveDataset } from '../datasets/active';
import { type OpenDataset, openDatasets } from '../datasets/openDatasets';
import { send } from '../host';

/** Asks for the rows of the active dataset that can be seen; a data page brings them. */
export function refreshDataset() {
  const dataset = openDatasets.get(getActiveDataset() ?? '');
  if (!dataset) return;
  const { top, bottom } = dataset.dataGrid.getViewport();
  fetchRows(dataset, top || 0, bottom || 21);
}

export function fetchRows(dataset: OpenDataset, fromrowidx: number, torowidx: number) {
  dataset.pagesDue++;
  void send('fetchRows', { datasetName: dataset.name, fromrowidx, torowidx });
}

let timer: ReturnType<typeof setTimeout> | undefined;

/** Refreshes a view that is being moved once, when it has come to rest. */
export function refreshSoon() {
  clearTimeout(timer);
  timer = setTimeout(refreshDataset, 200);
}

/** Done when every page that is due has come, or the dataset is closed. */
export function pagesShown(dataset: OpenDataset): Promise<void> {
  return new Promise((shown) => {
    if (dataset.pagesDue) dataset.waiting.push(shown);
    else shown();
  });
}

export function settlePages(dataset: OpenDataset, stillDue: number) {
  dataset.pagesDue = Math.max(0, stillDue);
  if (!dataset.pagesDue) for (const shown of dataset.waiting.splice(0)) shown();
}
