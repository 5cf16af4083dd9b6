import { chosenDataset, type OpenDataset, openDatasets } from '../datasets/openDatasets';
import { send } from '../host';
import { showPage } from './pages';

/** Fetches some rows of a dataset; done when they are there. */
export async function fetchRows(known: OpenDataset, fromrowidx: number, torowidx: number, columns = {}) {
  const { name, rows, picks, layout } = known;
  const arrived = picks.expect();
  const request = { datasetName: name, fromrowidx, torowidx, ...columns, layout };
  // What is gone from R, or went with it, has no rows to show.
  const page = await send('fetchRows', request).catch(() => undefined);
  const dataset = openDatasets.get(name);
  if (page && dataset?.rows === rows) showPage(dataset, page, arrived);
}

/** More columns than this come only when they are seen. */
export const manyColumns = 300;

/** The columns in view, with some to either side. */
function seenColumns({ dataGrid, columns }: OpenDataset) {
  if (columns.length <= manyColumns) return {};
  const { leftPx = 0, rightPx = 0 } = dataGrid.getViewport();
  let right = 0;
  const seen = dataGrid.getColumns().flatMap(({ id, width = 0 }) => {
    const left = right;
    right += width;
    return typeof id === 'number' && right >= leftPx && left <= rightPx ? id : [];
  });
  const [first = 0, last = first] = [seen[0], seen.at(-1)];
  return { fromcolidx: Math.max(0, first - manyColumns / 4), tocolidx: last + manyColumns / 4 };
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
  refresh.done = fetchSeenRows(dataset, refresh);
  return refresh.done;
}

async function fetchSeenRows(dataset: OpenDataset, refresh: Refresh) {
  try {
    while (refresh.again) {
      refresh.again = false;
      const { top, bottom } = dataset.dataGrid.getViewport();
      await fetchRows(dataset, top || 0, bottom || 21, seenColumns(dataset));
    }
  } finally {
    refreshes.delete(dataset);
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
