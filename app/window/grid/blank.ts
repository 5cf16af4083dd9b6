import { rString } from '../../shared/rText';
import { getActiveDataset, getAllDatasets } from '../datasets/active';
import { openDatasets } from '../datasets/openDatasets';
import { send } from '../host';
import { pagesShown } from './fetchRows';
import { firstFree } from './names';
import { sendCommand } from './sendEdit';

/** Asks for a blank dataset under the next free name. */
export function addNewDataset() {
  void send('openBlankDataset', { datasetName: firstFree('Dataset', getAllDatasets()) });
}

const activeBlankDataset = () => {
  const dataset = openDatasets.get(getActiveDataset() ?? '');
  return dataset?.blank ? dataset : undefined;
};

/**
 * Takes the padding off the active dataset when it is a blank one; done when the grid shows it so. A dialog
 * fills its lists afterwards.
 */
export async function processNewBlankDataset(): Promise<void> {
  const dataset = activeBlankDataset();
  if (!dataset) return;
  sendCommand(
    dataset.name,
    `KivoTeM<-KivoProcessNewDataset(${rString(dataset.name, "'")}, stringAsFactor=TRUE);`,
  );
  await pagesShown(dataset);
}

/** Puts the padding back that `processNewBlankDataset` took off. */
export function undoProcessNewBlankDataset() {
  const dataset = activeBlankDataset();
  if (!dataset) return;
  sendCommand(
    dataset.name,
    `KivoPutEmptyCellsBack(${rString(dataset.name, "'")}, defaultRows=80, defaultCols=15);`,
  );
}
