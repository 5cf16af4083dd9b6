import { send } from '../host';
import {
  addDialogHeaderGroup,
  addNewItemToOutput,
  addWidgetInputGroup,
  newCommandGroup,
} from '../output/groups';
import { refreshDataset } from './fetchRows';

/** Has R change the whole dataset, split or not, and shows what has become of it. */
export function sendCommand(datasetName: string, cmd: string) {
  void send('runR', { cmd, eval: true, datasetName, echo: 'FALSE', splitIgnore: 'TRUE' });
  refreshDataset();
}

/**
 * Like `sendCommand`, with a result group that keeps the code and tells why R refused it. The rows that come
 * back put the old value in place again then.
 */
export function sendCellEdit(datasetName: string, cmd: string) {
  const group = newCommandGroup();
  addDialogHeaderGroup(null, group, 'Grid edit');
  addWidgetInputGroup(group, group);
  const output = addNewItemToOutput(group, cmd);
  void send('runR', {
    cmd,
    eval: true,
    datasetName,
    parent_id: group,
    output_id: output,
    splitIgnore: 'TRUE',
  });
  refreshDataset();
}
