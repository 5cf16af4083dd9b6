import { getActiveDataset } from '../window/datasets/active';
import { send } from '../window/host';
import { type FillCommands, shownControls } from './control';
import { renderTemplate } from './template';

/** Asks R for what fills other controls of a dialog, now that `value` was chosen. */
export function r_on_select(dialogId: string, commands: FillCommands, value = '') {
  const name = getActiveDataset() ?? '';
  for (const [no, command] of Object.entries(commands)) {
    const cmd =
      typeof command === 'function'
        ? command(value, name)
        : renderTemplate(command, { dataset: { name }, value });
    // A failed expression leaves the control as it is.
    send('askR', { cmd }).then(
      (content) => updateModalHandler(`${dialogId}_${no}`, content),
      () => {},
    );
  }
}

/** Empties the controls that the commands fill. */
export const emptyFilled = (dialogId: string, commands: FillCommands) =>
  r_on_select(dialogId, Object.fromEntries(Object.keys(commands).map((no) => [no, "c('')"])));

/** Fills a control with what R answered. */
export function updateModalHandler(elementId: string, content: unknown) {
  const control = shownControls.get(elementId);
  if (control?.fill(content)) return;
  const kind = control?.element?.getAttribute('kv-type');
  void send('log', {
    message: `No such handler ${kind} from ${elementId}`,
    source: 'ModalHandler',
    event: 'error',
  });
}
