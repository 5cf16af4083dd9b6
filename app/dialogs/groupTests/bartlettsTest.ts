import { defineDialog, dstVariable, dstVariableList, r, srcVariableList } from '../base';
import { showTable } from '../base/results';
import { variances } from './variances';

export const bartlettsTest = defineDialog({
  id: 'bartlettsTest',
  title: "Bartlett's Test",
  name: "Bartlett's Test",
  icon: 'ti-letter-b',

  left: { content_var: srcVariableList({ action: 'move' }) },
  right: {
    tvarbox1: dstVariable({
      label: 'Response variable',
      filter: 'Numeric|Date|Logical|Scale',
      required: true,
    }),
    tvarbox2: dstVariableList({
      label: 'Numeric or factor variables',
      filter: 'Numeric|Logical|Ordinal|Nominal|Scale',
      required: true,
    }),
  },

  code: ({ tvarbox1, tvarbox2 }, { dataset }) => r`
    ${variances(dataset, tvarbox1, tvarbox2)}

    ${showTable(`bartlett.test(${tvarbox1} ~ interaction(${tvarbox2.join(', ')}), data = ${dataset})`)}
  `,

  help: {
    r: 'help(bartlett.test, package=stats)',
    body: `
**Description**

Tests whether a variable varies as much in each group. With several factors, each combination of their levels is a group.

**Usage**

    bartlett.test(weight ~ interaction(sex, town), data = people)

**Arguments**

- \`formula\`, \`data\`: the variable and, behind the \`~\`, what makes the groups

**Details**

The test finds differences that others miss, but only where the values are normally distributed. Where they are not, use
Levene's test. Each group needs at least two values.

**Value**

Bartlett's K-squared, its degrees of freedom and the p-value. A small p-value says that the groups vary differently.

**Package**

stats

**Help**

For more, run \`help(bartlett.test, package = stats)\`.`,
  },
});
