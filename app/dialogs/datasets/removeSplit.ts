import { defineDialog, labelVar, rString } from '../base';

export const removeSplit = defineDialog({
  id: 'removeSplit',
  title: 'Remove Split',
  name: 'Remove Split',
  icon: 'ti-toggle-left',
  splitProcessing: false,

  page: {
    label1: labelVar({
      label:
        'Removes the split (if a split is set on the dataset). Click the button on the top right to execute the dialog',
      h: 9,
    }),
  },

  code: (_, { dataset }) => `KivoSetDataFrameSplit(c(), ${rString(dataset, "'")})`,

  help: {
    body: `
**Description**

Ends the split of the dataset: analyses run on the whole again.

**Usage**

    KivoSetDataFrameSplit(c(), 'people')

**Arguments**

- no variables, which stands for no split
- the name of the dataset

**Package**

Kivora`,
  },
});
