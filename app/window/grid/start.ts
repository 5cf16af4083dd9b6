import type { Handlers } from '../../shared/link';
import type { WindowCalls } from '../../shared/messages';
import { openDatasets } from '../datasets/openDatasets';
import { addNewDataset } from './blank';
import { chooseEncoding } from './encodingBox';
import { refreshDataset, refreshSoon } from './fetchRows';
import { chooseCsvOptions, chooseWorksheet } from './fileBoxes';
import { closeDataset } from './files';
import { showColumns, showDataPage } from './pages';
import { activateDatatab, activateVartab, closeDatasetInUI, fitGrid } from './tabs';
import './grid.css';

export const gridHandlers = {
  /** What the last session had open is gone with it. */
  backendReady() {
    for (const name of [...openDatasets.keys()]) closeDatasetInUI(name);
    addNewDataset();
  },
  showColumns,
  showDataPage,
  chooseCsvOptions,
  chooseWorksheet,
  chooseEncoding,
  closeDatasetTab({ datasetName }) {
    closeDatasetInUI(datasetName);
  },
} satisfies Partial<Handlers<WindowCalls>>;

/** Brings the dataset buttons, the view switch and the panes to life. */
export function startGrid() {
  const onClick = (id: string, action: () => void) =>
    document.getElementById(id)?.addEventListener('click', () => action());
  onClick('newDataset', addNewDataset);
  onClick('refreshDataset', refreshDataset);
  onClick('datagridtab', activateDatatab);
  onClick('vargridtab', activateVartab);
  // The click has chosen the dataset on its way here.
  document.getElementById('datasetNav')?.addEventListener('click', ({ target }) => {
    if ((target as Element).matches('.tab-close')) void closeDataset();
  });
  new ResizeObserver(() => {
    fitGrid();
    refreshSoon();
  }).observe(document.getElementById('tableContentTabs') as HTMLElement);
}
