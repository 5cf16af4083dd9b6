import { input } from '../base';

const examples = {
  suffix: 'new makes age_new',
  prefix: 'new makes new_age',
  either: 'new makes age_new or new_age',
};

/** What is added to the names of variables; an underscore comes between, whether it is typed or not. */
export const affix = (side: keyof typeof examples, label = `Enter a ${side}`) =>
  input({
    label,
    type: 'character',
    joined: true,
    placeholder: examples[side],
    // Where there is no way around it.
    required: side === 'either',
  });
