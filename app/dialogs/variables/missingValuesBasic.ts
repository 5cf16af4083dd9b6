import {
  CannotRun,
  comboBox,
  defineDialog,
  dstVariableList,
  inputSpinner,
  labelVar,
  numeric,
  r,
  radioButton,
  rString,
  srcVariableList,
} from '../base';
import { replaceMissing } from './missingValues';

export const missingValuesBasic = defineDialog({
  id: 'missingValuesBasic',
  title: 'Replace Missing values (Numeric variables)',
  name: 'Numeric',
  icon: 'ti-123',
  splitProcessing: false,

  head: {
    label1: labelVar({
      label:
        'Missing values (NAs) in the variables selected are replaced by applying a function  i.e. median, mean, min, max or the value specified.',
    }),
  },
  left: { content_var: srcVariableList({ action: 'move' }) },
  right: {
    target: dstVariableList({
      label: 'Select Variables to Replace Missing Values for',
      filter: numeric,
      required: true,
    }),
    label2: labelVar({ label: 'Select a function or specify a value to replace NAs', h: 5 }),
    rd1: radioButton({
      no: 'grp',
      label: 'Use a function to compute missing values',
      value: 'applyOperation',
      state: 'checked',
      dependant_objects: ['selectctrl'],
    }),
    selectctrl: comboBox({
      label: 'Select the function',
      options: ['mean', 'median', 'min', 'max', 'getmode'],
      default: 'mean',
    }),
    rd2: radioButton({
      no: 'grp',
      label: 'Specify a numeric value to replace missing values',
      value: 'replaceValue',
      dependant_objects: ['valueEntered'],
    }),
    valueEntered: inputSpinner({
      label: 'Enter a numeric value',
      min: -9999999,
      max: 9999999,
      step: 1,
      value: 0,
    }),
  },

  code({ target, grp, selectctrl, valueEntered }, { dataset }) {
    const value = grp === 'replaceValue' ? valueEntered : selectctrl;
    if (!value) throw new CannotRun('Nothing to replace with', 'Choose a function, or enter a value.');
    const byFunction = (variable: string) => r`
      if (!all(is.na(${dataset}$${variable})))
        ${replaceMissing([variable], dataset, (column) => `${value}(${column}, na.rm = TRUE)`)}`;
    return r`
      ${grp === 'replaceValue' ? replaceMissing(target, dataset, () => value) : target.map(byFunction).join('\n')}
      KivoLoadRefresh(${rString(dataset)})
    `;
  },

  help: {
    title: 'Replace Missing values (Numeric)',
    r: 'help(mean)',
    body: `
**Description**

Replaces the missing values of numeric variables by one number: the mean, median, smallest, largest or most frequent
value (getmode) of the same variable, or a number that you enter.

**Usage**

    people$income[is.na(people$income)] <- median(people$income, na.rm = TRUE)

**Arguments**

- the variables
- the function or the number

**Value**

The variables are changed in the dataset; one without any value stays as it is. Their values now vary less than the true ones would: standard errors come out
too small when many values were missing.

**Package**

base

**Help**

For more, run \`help(mean)\`.`,
  },
});
