import {
  anyVariable,
  columnsOf,
  defineDialog,
  destination,
  dstVariableList,
  labelVar,
  newOrExisting,
  r,
  rString,
  srcVariableList,
} from '../base';

export const removeNAs = defineDialog({
  id: 'removeNAs',
  title: 'Remove NAs',
  name: 'Remove NAs',
  icon: 'ti-row-remove',
  splitProcessing: false,

  head: {
    label0: labelVar({
      label:
        'Creates new/Overwrites existing dataset by removing rows with one or more missing values. Select the variables to be analyzed for missing values. All rows containing missing values in variables selected will be removed. To analyze the entire dataset, select all variables.',
    }),
  },
  left: { content_var: srcVariableList({ action: 'move' }) },
  right: {
    label1: labelVar({ label: 'Options', h: 5 }),
    ...newOrExisting(),
    subsetvars: dstVariableList({
      label: 'Select variables (one or more) to include in the dataset',
      filter: anyVariable,
      required: true,
    }),
  },

  code({ subsetvars, ...where }, { dataset }) {
    const result = destination(where, dataset);
    return r`
      ${result} <- na.omit(${columnsOf(dataset, subsetvars)})
      KivoLoadRefresh(${rString(result)})
    `;
  },

  help: {
    r: 'help(na.omit, package=stats)',
    body: `
**Description**

Keeps the chosen variables, and of the rows those that have a value in each of them.

**Usage**

    complete <- na.omit(people[c("age", "income")])

**Arguments**

- \`object\`: the dataset with the variables to keep

**Package**

stats

**Help**

For more, run \`help(na.omit, package=stats)\`.`,
  },
});
