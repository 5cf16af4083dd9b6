import { defineDialog, r, radioButton, rString } from '../base';

export const reorderDatasetVariables = defineDialog({
  id: 'reorderDatasetVariables',
  title: 'Reorder Variables Alphabetically',
  name: 'Reorder Variables',
  icon: 'ti-sort-a-z',
  splitProcessing: false,

  page: {
    rd1: radioButton({ no: 'rdgrp', label: 'A-Z', value: 'TRUE', state: 'checked' }),
    rd2: radioButton({ no: 'rdgrp', label: 'Z-A', value: 'FALSE' }),
  },

  code: ({ rdgrp }, { dataset }) => r`
    require(dplyr)
    ${dataset} <- ${dataset} %>% dplyr::select(${rdgrp === 'TRUE' ? 'sort(names(.))' : 'rev(sort(names(.)))'})
    KivoLoadRefresh(${rString(dataset)})
  `,

  help: {
    r: 'help(sort)',
    body: `
**Description**

Puts the variables of the dataset in alphabetical order, from A to Z or from Z to A.

**Usage**

    people %>% dplyr::select(sort(names(.)))
    people %>% dplyr::select(rev(sort(names(.))))

**Arguments**

None.

**Package**

dplyr

**Help**

For more, run \`help(select, package=dplyr)\`.`,
  },
});
