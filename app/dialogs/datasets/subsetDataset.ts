import {
  anyVariable,
  defineDialog,
  destination,
  dstVariableList,
  input,
  labelVar,
  newOrExisting,
  preVar,
  r,
  radioButton,
  rString,
  srcVariableList,
} from '../base';
import { caseOptions, chooseRows, criteria, printSubset, subsetOf } from './subset';

export const subsetDataset = defineDialog({
  id: 'subsetDataset',
  title: 'Subset Dataset',
  name: 'Subset',
  icon: 'ti-filter',
  splitProcessing: false,

  head: {
    label0: labelVar({
      label: 'You can choose to save the results in a new dataset or overwrite the existing dataset',
    }),
  },
  left: { content_var: srcVariableList({ action: 'copy' }) },
  right: {
    label1: labelVar({ label: 'Options', h: 5 }),
    ...newOrExisting(),
    Output: radioButton({ no: 'rd', label: 'Display results in the output window', value: 'output' }),
    ...caseOptions(),
    subsetvars: dstVariableList({
      label: 'Select variables to include in subsetted dataset',
      filter: anyVariable,
      required: true,
    }),
    label12: preVar({
      label: ['Subsetting criteria is applied against each row, see examples below.', ...criteria].join('\n'),
    }),
    subsetexpression: input({
      label: 'Enter subsetting criteria.',
      type: 'character',
      allow_spaces: true,
    }),
  },

  typed: chooseRows,
  code(chosen, context, rows) {
    if (chosen.rd === 'output') return printSubset(chosen, context, rows);
    const result = destination(chosen, context.dataset);
    return r`
      require(dplyr)
      ${result} <- ${subsetOf(chosen, context, rows)}
      KivoLoadRefresh(${rString(result, "'")})
    `;
  },

  help: {
    r: 'help(select, package=dplyr)',
    body: `
**Description**

Takes a part of the dataset: the rows for which the criteria are true, and the chosen variables. The result becomes a
new dataset, replaces this one, or is only shown.

**Usage**

    people %>%
      dplyr::filter(age > 30) %>%
      dplyr::select(name, age)

**Arguments**

- the criteria, an R expression that is true or false for each row; without one all rows stay
- the variables to keep
- "distinct cases" leaves out rows that are the same in all kept variables
- "unused factor levels" are those that no kept row has

**Value**

A dataset with the chosen rows and variables.

**Package**

dplyr

**Help**

For more, run \`help(select, package=dplyr)\` and \`help(filter, package=dplyr)\`.`,
  },
});
