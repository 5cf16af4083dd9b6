import { nestConditions } from '../../controls/builders/conditions';
import { defineDialog, newVariable, srcVariableList, switchCase } from '../base';
import { compute } from './computing';

export const conditionalComputePelk = defineDialog({
  id: 'conditionalComputePelk',
  title: 'Conditional Compute, multiple',
  name: 'Conditional Compute, multiple',
  icon: 'ti-sitemap',
  splitProcessing: false,

  left: { content_var: srcVariableList() },
  right: {
    newvar: newVariable('New/Existing Variable name (no spaces/special characters):'),
    swCase: switchCase({}),
  },

  typed: ({ swCase }) => nestConditions(swCase),
  code: ({ newvar }, context, choice) => compute(newvar, choice, context),

  help: {
    r: 'help(ifelse, package=base)',
    body: `
**Description**

Gives a variable one of several values in each row: that of the first condition that holds. Where none holds, the value
after ELSE counts; without one it is missing.

**Usage**

    ifelse(age < 18, "young",
    ifelse(age < 65, "middle",
    "old"))

**Arguments**

- IF: a condition, such as \`age < 18\`
- THEN: the value where it holds; a text stands in quotes
- ELSE: the value of all other rows

**Details**

Where a condition is missing, so is the value. In longer expressions factors count as numbers: write as.character(town)
for the names of the towns.

**Package**

base

**Help**

For more, run \`help(ifelse, package=base)\`.`,
  },
});
