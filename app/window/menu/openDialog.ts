import type { Entry } from '../../shared/menu';
import { showErrorBox } from '../../shell/page/boxes';
import { isDatasetEmpty } from '../datasets/active';
import type { DialogSource } from './record';

/** Opens the dialog of a ribbon button, unless it needs a dataset and there is none with a value in it. */
export function openDialog({ modal = '', datasetRequired }: Entry, open: DialogSource['open']) {
  if (datasetRequired !== false && isDatasetEmpty()) {
    return showErrorBox('This dialog requires an active non-empty dataset', 'Please open/create one');
  }
  return open(modal);
}
