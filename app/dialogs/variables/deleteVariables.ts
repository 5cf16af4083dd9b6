import { anyVariable, columnsOf, defineDialog, dstVariableList, r, rString, srcVariableList } from '../base';

export const deleteVariables = defineDialog({
  id: 'deleteVariables',
  title: 'Delete Variables',
  name: 'Delete',
  icon: 'ti-trash',
  splitProcessing: false,

  left: { content_var: srcVariableList({ action: 'move' }) },
  right: { trg: dstVariableList({ label: 'Variables to be deleted', filter: anyVariable, required: true }) },

  code: ({ trg }, { dataset }) => r`
    ${columnsOf(dataset, trg)} <- NULL
    KivoLoadRefresh(${rString(dataset)})
  `,

  help: {
    r: 'help("[.data.frame", package=base)',
    body: `
**Description**

Removes variables from the dataset. Its file keeps them until you save the dataset.

**Usage**

    people[c("street", "phone")] <- NULL

**Arguments**

- the names of the variables

**Package**

base

**Help**

For more, run \`help("[.data.frame", package=base)\`.`,
  },
});
