import { showBox } from '../../shell/page/boxes';
import { getActiveDataset } from '../datasets/active';
import { closeModal } from '../frame/closeModal';
import { send } from '../host';
import { processNewBlankDataset, undoProcessNewBlankDataset } from './blank';
import { commitEdit } from './makeGrid';
import { closeDatasetInR, closeDatasetInUI } from './tabs';

/** Opens a dataset file; without a path the host asks for one. */
export function openFileDialog(path?: string) {
  closeModal();
  void send('openFile', { path });
}

/** Writes the active dataset back to its file, or asks for one. */
export async function saveDataset(): Promise<void> {
  const datasetName = getActiveDataset();
  if (datasetName === undefined) return;
  commitEdit();
  void processNewBlankDataset();
  await send('saveDataset', { datasetName });
  undoProcessNewBlankDataset();
}

export async function saveasDataset() {
  const datasetName = getActiveDataset();
  if (datasetName === undefined) return;
  commitEdit();
  await send('saveDatasetAs', { datasetName });
}

/** Closes the active dataset, once the person has agreed. */
export async function closeDataset(): Promise<void> {
  const datasetName = getActiveDataset();
  if (datasetName === undefined) return;
  const { button } = await showBox({
    kind: 'warning',
    message:
      'This version of Kivora Statistics does not track whether you have saved your changes.\n' +
      "If you haven't saved your changes please do so, else they will be lost.",
    buttons: ['Close', 'Cancel'],
  });
  if (button !== 'Close') return;
  closeDatasetInUI(datasetName);
  closeDatasetInR(datasetName);
}
