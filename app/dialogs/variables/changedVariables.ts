/** What dialogs that change variables have in common: where the changed ones go. */
import { labelVar, type Made, radioButton, rName } from '../base';
import { affix, affixed } from './affix';

/** For a list that takes factors. */
export const factors = 'Numeric|Ordinal|Nominal';

/** The choice between new variables, named with a suffix or a prefix, and the old ones. */
export const newOrOldVariables = (label: string, overwrite = 'Overwrite  existing variables') => ({
  label2: labelVar({ label, h: 5 }),
  rd3: radioButton({
    no: 'grp10',
    label: 'Specify a suffix (A new variable will be created with the suffix) ',
    value: 'Suffix',
    state: 'checked',
    required: true,
    dependant_objects: ['txt3'],
  }),
  txt3: affix('suffix'),
  rd2: radioButton({
    no: 'grp10',
    label: 'Specify a prefix (A new variable will be created with the prefix) ',
    value: 'Prefix',
    required: true,
    dependant_objects: ['txt4'],
  }),
  txt4: affix('prefix'),
  rd1: radioButton({ no: 'grp10', label: overwrite, value: 'Overwrite' }),
});

interface Names {
  grp10: string;
  /** The suffix and the prefix. */
  txt3: string;
  txt4: string;
}

/** What the changed variables are called. */
const changedNames = (variables: string[], { grp10, txt3, txt4 }: Names) =>
  grp10 === 'Overwrite' ? variables : affixed(variables, grp10, grp10 === 'Suffix' ? txt3 : txt4);

/** The new variables, for a dialog's `makes`. */
export const changedVariables = (variables: string[], names: Names): Made => ({
  variables: names.grp10 === 'Overwrite' ? [] : changedNames(variables, names),
});

/** R code that gives each variable its changed values, in the place that `newOrOldVariables` says. */
export const changeEach = (
  variables: string[],
  names: Names,
  dataset: string,
  change: (variable: string) => string,
) =>
  changedNames(variables, names)
    .map((name, at) => `${dataset}$${rName(name)} <- ${change(`${dataset}$${variables[at]}`)}`)
    .join('\n');
