import { chosenDataset, type OpenDataset, openDatasets } from '../datasets/openDatasets';
import { send } from '../host';
import { showPage } from './pages';

/** Fetches some rows of a dataset; done when they are there. */
export async function fetchRows({ name, rows }: OpenDataset, fromrowidx: number, torowidx: number) {
  const place = rows.expect();
  const page = await send('fetchRows', { datasetName: name, fromrowidx, torowidx });
  const dataset = openDatasets.get(name);
  if (dataset?.rows === rows) showPage(dataset, page, place);
}

interface Refresh {
  done: Promise<void>;
  /** Something has changed since R was asked. */
  again: boolean;
}
const refreshes = new WeakMap<OpenDataset, Refresh>();

/**
 * Brings the rows that can be seen up to date. However often that is wanted while R is busy, it is asked once, and once
 * more when the answer has come.
 */
export function refreshRows(dataset: OpenDataset): Promise<void> {
  const going = refreshes.get(dataset);
  if (going) {
    going.again = true;
    return going.done;
  }
  const refresh: Refresh = { done: Promise.resolve(), again: true };
  refreshes.set(dataset, refresh);
  refresh.done = fetchSeenRows(dataset, refresh).finally(() => refreshes.delete(dataset));
  return refresh.done;
}

async function fetchSeenRows(dataset: OpenDataset, refresh: Refresh) {
  while (refresh.again) {
    refresh.again = false;
    const { top, bottom } = dataset.dataGrid.getViewport();
    // What is gone from R, or went with it, has no rows to show.
    await fetchRows(dataset, top || 0, bottom || 21).catch(() => {});
  }
}

/** Done when no rows of the dataset are due. */
export const rowsShown = (dataset: OpenDataset) => refreshes.get(dataset)?.done ?? Promise.resolve();

export function refreshDataset() {
  const dataset = chosenDataset();
  if (dataset) void refreshRows(dataset);
}

let timer: ReturnType<typeof setTimeout> | undefined;

/** Refreshes a view that is being moved once, when it has come to rest. */
export function refreshSoon() {
  clearTimeout(timer);
  timer = setTimeout(refreshDataset, 200);
}
