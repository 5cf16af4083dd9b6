/** What the dialogs of this chapter ask for again and again. */
import { input } from '../base';

/** Where there is a usual value, the box must not be left empty. */
export const number = (label: string, value = '', required = value !== '') =>
  input({ label, type: 'numeric', allow_spaces: true, value, required });

/** A title or a label, which must not be left empty. */
export const text = (label: string, value: string) =>
  input({ label, value, type: 'character', allow_spaces: true, required: true });
