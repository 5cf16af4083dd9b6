import { addDialogHeaderGroup, addNewItemToOutput, addWidgetInputGroup, newCommandGroup } from './groups';
import { type Run, runCode } from './runCode';

/** Runs text that the person wrote, in a group of its own. With a `cursor` only that part of it runs. */
export function runScript(text: string, cursor?: Run['cursor']) {
  if (!text) return;
  const group = newCommandGroup();
  addDialogHeaderGroup(null, group, 'R Console Script');
  addWidgetInputGroup(group, group);
  const output_id = addNewItemToOutput(group, text);
  runCode({
    lang: 'r',
    command: text,
    parent_id: group,
    output_id,
    splitIgnore: 'TRUE',
    isRconsole: true,
    cursor,
  });
}
