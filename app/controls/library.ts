/** Everything that a dialog in a file of its own finds in the page, under its public name. */
import { getActiveDataset } from '../window/datasets/active';
import { shownControls } from './control';
import { getCheckedRadio } from './ticks';
import { transform, type Value } from './values';

export { addElseToSwitchCase, addRowToSwitchCase } from './builders/switchCase';
export * from './classes';
export { r_on_select, updateModalHandler } from './fills';
export { allowDrop, drag } from './lists/dragging';
export { moveToDst, moveToDst as modeToDst, moveToSrc } from './lists/moving';
export { arrangeFocus, attachActionToMoveArrow, selectElement } from './lists/selection';
export { modal, r_before_modal } from './modal';

export const common = {
  /** The value of the control with this page id. */
  getVal: (id: string) => shownControls.get(id)?.getVal(),
  getCheckedRadio,
  transform: (value: Value, rule?: string) => transform(value, rule, getActiveDataset()),
};
