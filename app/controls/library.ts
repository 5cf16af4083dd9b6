/** Everything that a dialog in a file of its own finds in the page, under its public name. */
import { getActiveDataset } from '../window/datasets/active';
import { shownControls } from './control';
import { pathBox } from './files';
import { comboBoxWithChilderen } from './parentComboBox';
import { getCheckedRadio } from './radioButton';
import { tick } from './ticks';
import { transform, type Value } from './values';

export { addElseToSwitchCase, addRowToSwitchCase } from './builders/switchCase';
export * from './classes';
export { r_on_select, updateModalHandler } from './fills';
export { allowDrop, drag } from './lists/dragging';
export { moveToDst, moveToDst as modeToDst, moveToSrc } from './lists/moving';
export { arrangeFocus, attachActionToMoveArrow, selectElement } from './lists/selection';
export { modal, r_before_modal } from './modal';

const controlOf = ({ id }: Element) => shownControls.get(id);

/** Lets a check box or radio button switch on or off what depends on it. */
export function renderDependants(box: Element) {
  const control = controlOf(box);
  if (control instanceof tick) control.renderDependants();
}

/** Fills the second list of a combo box after the choice in its first one. */
export function renderChild(select: Element) {
  const control = controlOf(select);
  if (control instanceof comboBoxWithChilderen) control.renderChild();
}

/** Lets the person choose the path of a file control, by the page id of its box. */
export async function openFileControlDialog(id: string) {
  const control = shownControls.get(id);
  if (control instanceof pathBox) await control.choose();
}
export { openFileControlDialog as saveFileControlDialog };

export const common = {
  /** The value of the control with this page id. */
  getVal: (id: string) => shownControls.get(id)?.getVal(),
  getCheckedRadio,
  transform: (value: Value, rule?: string) => transform(value, rule, getActiveDataset()),
};
