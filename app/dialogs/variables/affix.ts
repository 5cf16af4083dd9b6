import { input } from '../base';

/** What is added to the names of variables; an underscore comes between, whether it is typed or not. */
export const affix = (label: string, options: { required?: boolean } = {}) =>
  input({ label, type: 'character', joined: true, placeholder: 'an underscore comes between', ...options });
