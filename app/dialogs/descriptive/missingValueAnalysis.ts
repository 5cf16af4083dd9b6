import {
  anyVariable,
  checkbox,
  columnsOf,
  defineDialog,
  dstVariableList,
  r,
  rCall,
  srcVariableList,
  ticked,
} from '../base';
import { showTable } from '../base/results';

export const missingValueAnalysis = defineDialog({
  id: 'missingValueAnalysis',
  title: 'Missing Value Analysis, row layout',
  name: 'Row layout',
  icon: 'ti-layout-rows',

  left: { content_var: srcVariableList({ action: 'move' }) },
  right: {
    subsetvars: dstVariableList({
      label: 'Select variable(s) to analyze for missing values',
      filter: anyVariable,
    }),
    chk1: checkbox({ label: 'Sort results by the number of missing values' }),
    chk2: checkbox({ label: 'Add cumulative sum of missings to the data' }),
  },

  code({ subsetvars, chk1, chk2 }, { dataset }) {
    const data = subsetvars.length ? columnsOf(dataset, subsetvars) : dataset;
    const count = (by: string) => rCall(by, data, ticked({ order: chk1, add_cumsum: chk2 }));
    return r`
      ${showTable(count('KivoMissingByVariable'), 'Missing Variable Summary')}
      ${showTable(count('KivoMissingByCase'), 'Missing Case Summary')}
    `;
  },

  help: {
    r: 'help(KivoMissingByVariable, package = Kivora)',
    body: `
**Description**

Counts the missing values of each variable, and those of each case (row), which is called by its number in the dataset or
by its name. Without a choice, all variables count.

**Usage**

    KivoMissingByVariable(people, order = TRUE, add_cumsum = FALSE)
    KivoMissingByCase(people, order = TRUE, add_cumsum = FALSE)

**Arguments**

- \`data\`: the variables
- \`order\`: whether those with the most missing values come first
- \`add_cumsum\`: whether a column adds the counts up

**Package**

Kivora`,
  },
});
