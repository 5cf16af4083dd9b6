import { send } from '../host';
import { fenced } from '../output/chunks';
import { cellOf } from '../output/codeCell';
import {
  addDialogHeaderGroup,
  addNewItemToOutput,
  addWidgetInputGroup,
  newCommandGroup,
} from '../output/groups';
import { activePane } from '../output/tabs';
import { refreshDataset } from './fetchRows';

/** Has R change the whole dataset, split or not, and shows what has become of it. */
export function sendCommand(datasetName: string, cmd: string) {
  void send('runR', { cmd, eval: true, datasetName, echo: 'FALSE', splitIgnore: 'TRUE' });
  refreshDataset();
}

/** The group that the last edits of cells went to. */
let latest = { datasetName: '', group: '', code: '' };

/**
 * The group for one more edit: edits of one dataset share a group as long as nothing else has come into the
 * output. Its cell holds them all.
 */
function groupFor(datasetName: string, cmd: string): string {
  const { group, code } = latest;
  const cell = cellOf(group);
  const goesOn =
    latest.datasetName === datasetName &&
    activePane()?.lastElementChild?.id === group &&
    cell?.text === fenced(code);
  if (goesOn) {
    latest.code += `\n${cmd}`;
    cell.submit(fenced(latest.code));
    return group;
  }
  latest = { datasetName, group: newCommandGroup(), code: cmd };
  addDialogHeaderGroup(null, latest.group, 'Grid edit');
  addWidgetInputGroup(latest.group, latest.group);
  const output = addNewItemToOutput(latest.group, cmd);
  document.getElementById(output)?.classList.add('edits');
  return latest.group;
}

/**
 * Like `sendCommand`, with a result group that keeps the code and tells why R refused it. The rows that come
 * back put the old value in place again then.
 */
export function sendCellEdit(datasetName: string, cmd: string) {
  const parent_id = groupFor(datasetName, cmd);
  const output_id = `${parent_id}_r_out`;
  void send('runR', { cmd, eval: true, datasetName, parent_id, output_id, splitIgnore: 'TRUE' });
  refreshDataset();
}
