/** What the dialogs of this chapter ask for again and again. */
import { input } from '../base';

/** Where there is a usual value, the box must not be left empty. */
export const number = (label: string, value = '', required = value !== '') =>
  input({ label, type: 'numeric', allow_spaces: true, value, required });

/** How many standard deviations the control limits are away. */
export const sigmas = (remark = '') =>
  input({
    label: `Sigma - number of sigmas to use for computing control limits${remark}`,
    type: 'numeric',
    allow_spaces: true,
    value: '3',
    required: true,
    positive: true,
  });

/** A title or a label, which must not be left empty. */
export const text = (label: string, value: string) =>
  input({ label, value, type: 'character', allow_spaces: true, required: true });
