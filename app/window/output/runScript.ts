import { addDialogHeaderGroup, addNewItemToOutput, addWidgetInputGroup, newCommandGroup } from './groups';
import { type Run, runCode } from './runCode';

/**
 * Runs text that the person wrote, in a group of its own; gives the id of the output area. With a `cursor` only that
 * part of the text runs.
 */
export function runScript(text: string, cursor?: Run['cursor']): string | undefined {
  if (!text) return undefined;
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
  return output_id;
}
