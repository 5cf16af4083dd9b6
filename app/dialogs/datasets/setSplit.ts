import { defineDialog, dstVariableList, labelVar, quoted, rString, srcVariableList } from '../base';

export const setSplit = defineDialog({
  id: 'setSplit',
  title: 'Set Split',
  name: 'Split',
  icon: 'ti-toggle-right',
  splitProcessing: false,

  head: {
    label0: labelVar({
      label:
        'Splits allow you to separate the dataset into groups defined by one or more split variables. Analysis is performed separately for each group.',
    }),
  },
  left: { content_var: srcVariableList({ action: 'move' }) },
  right: {
    SelectedVars: dstVariableList({
      label: 'Select variables to split by',
      filter: 'String|Numeric|Date|Ordinal|Nominal',
      required: true,
    }),
  },

  code: ({ SelectedVars }, { dataset }) =>
    `KivoSetDataFrameSplit(c(${quoted(SelectedVars)}), ${rString(dataset, "'")})`,

  help: {
    body: `
**Description**

Splits the dataset into groups: from now on every analysis runs once for each of them and shows its results apart. The
line below the grid tells which split is set. "Remove Split" ends it. A new split takes the place of the one before.

**Usage**

    KivoSetDataFrameSplit(c('sex', 'region'), 'people')

**Arguments**

- the variables whose values make the groups
- the name of the dataset

**Package**

Kivora`,
  },
});
