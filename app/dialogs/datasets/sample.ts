import {
  checkbox,
  defineDialog,
  input,
  inputSpinner,
  labelVar,
  r,
  radioButton,
  rString,
  when,
} from '../base';
import { seed } from './sampling';

export const sample = defineDialog({
  id: 'sample',
  title: 'Sample Data',
  name: 'Sample',
  icon: 'ti-color-filter',
  splitProcessing: false,

  page: {
    label1: labelVar({ label: 'Dataset options', h: 5 }),
    radio2: radioButton({
      no: 'grp1',
      label: 'Save results to a new dataset',
      value: '',
      state: 'checked',
      required: true,
      dependant_objects: ['dsname'],
    }),
    dsname: input({ label: 'Enter a name of a dataset', overwrite: 'dataset' }),
    radio1: radioButton({ no: 'grp1', label: 'Overwrite dataset', value: 'TRUE' }),
    label2: labelVar({ label: 'Sampling options', h: 5 }),
    rd1: radioButton({
      no: 'rdgrp',
      label: 'Specify the percentage of the dataset to sample',
      value: 'sampleAPercentage',
      state: 'checked',
      required: true,
      dependant_objects: ['percentage'],
    }),
    percentage: inputSpinner({ label: 'Enter the percentage', min: 0, max: 100, step: 1, value: 80 }),
    rd2: radioButton({
      no: 'rdgrp',
      label: 'Specify the number of rows to select',
      value: 'sampleNoOfRows',
      required: true,
      dependant_objects: ['size'],
    }),
    size: inputSpinner({ label: 'Enter the number of rows', min: 1, max: 9999999, whole: true, value: 1 }),
    chk2: checkbox({ label: 'Sample with replacement' }),
    textn: input({
      label: 'Optionally enter a variable name or formula for weights',
      expression: true,
    }),
    seed: seed('Optionally set a seed for data reproducibility', false),
  },

  code({ grp1, dsname, rdgrp, percentage, size, chk2, textn, seed }, { dataset }) {
    const result = grp1 === 'TRUE' ? dataset : dsname;
    const draw =
      rdgrp === 'sampleNoOfRows' ? `sample_n(size = ${size}` : `sample_frac(size = ${percentage} / 100`;
    return r`
      require(dplyr)
      ${when(seed, `set.seed(${seed})`)}
      ${result} <- ${dataset} %>%
        ${draw}, replace = ${chk2}${when(textn, `, weight = ${textn}`)})
      KivoLoadRefresh(${rString(result, "'")})
    `;
  },

  help: {
    title: 'Sample Dataset',
    r: "help(sample_n, package='dplyr')",
    body: `
**Description**

Draws rows of the dataset at random: a percentage of them, or a number.

**Usage**

    sample_n(tbl, size, replace = FALSE, weight = NULL)
    sample_frac(tbl, size = 1, replace = FALSE, weight = NULL)

**Arguments**

- \`size\`: how many rows, or which share of them
- \`replace\`: whether a row can be drawn more than once
- \`weight\`: a variable; the larger its value, the more likely the row is drawn

With the same seed the same rows are drawn again.

**Package**

dplyr

**Help**

For more, run \`help(sample_n, package='dplyr')\`.`,
  },
});
