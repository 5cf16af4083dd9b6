import { computeBuilder, defineDialog, labelVar, newVariable, srcVariableList } from '../base';
import { compute } from './computing';

export const computeVariable = defineDialog({
  id: 'computeVariable',
  title: 'Compute Variable',
  name: 'Compute',
  icon: 'ti-square-root',
  splitProcessing: false,

  left: { content_var: srcVariableList() },
  right: {
    newvar: newVariable('New/Existing Variable name (no spaces/special characters):'),
    label1: labelVar({ label: '=', h: 6 }),
    formula: computeBuilder({
      label:
        'Expression Builder: Construct the desired expression, for e.g. var1+var2, as.numeric(var2), substr(var4,2,4)...',
      required: true,
    }),
  },

  typed: ({ formula }) => formula,
  code: ({ newvar }, context, formula) => compute(newvar, formula, context),

  help: {
    r: "help(log, package ='base')",
    body: `
**Description**

Adds a new variable to the dataset, or changes an existing one, from an expression over other variables.

**Usage**

    cars <- cars %>% mutate(kpl = mpg * 0.425)
    cars <- cars %>% mutate(mpg = round(mpg, digits = 1))

**Arguments**

- the dataset
- the name of the new or existing column
- the expression that computes it

**Details**

An existing column is overwritten after a question.

**Package**

dplyr

**Help**

For more, run \`help(mutate, package=dplyr)\`.`,
  },
});
