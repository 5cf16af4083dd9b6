import {
  computeBuilder,
  defineDialog,
  labelVar,
  newVariable,
  r,
  srcVariableList,
  when,
  wordsOf,
} from '../base';
import { compute } from './computing';

export const conditionalCompute = defineDialog({
  id: 'conditionalCompute',
  title: 'Conditional Compute',
  name: 'Conditional Compute',
  icon: 'ti-arrows-split-2',
  splitProcessing: false,

  left: { content_var: srcVariableList() },
  right: {
    newvar: newVariable('New/Existing Variable name (no spaces/special characters):'),
    label1: labelVar({ label: '=', h: 6 }),
    label2: labelVar({
      label:
        'Construct the appropriate compute command using the expression builder below, for e.g. var1+var2, as.numeric(var2), substr(var4,2,4)...',
      h: 6,
    }),
    formulaBuilderCondition: computeBuilder({
      label: 'Specify a condition e.g. var1 > 10',
      required: true,
    }),
    formulaBuilderConditionTrue: computeBuilder({ label: 'Value when condition is TRUE', required: true }),
    formulaBuilderConditionFalse: computeBuilder({ label: 'Value when condition is FALSE', required: true }),
  },

  typed: ({ formulaBuilderCondition, formulaBuilderConditionTrue, formulaBuilderConditionFalse }) =>
    `ifelse(${formulaBuilderCondition}, ${formulaBuilderConditionTrue}, ${formulaBuilderConditionFalse})`,

  code({ newvar }, context, choice) {
    const { dataset, columns } = context;
    const isNew = !columns.some(({ Name }) => Name[0] === newvar);
    return r`
      ${when(isNew && wordsOf(choice).includes(newvar), `# A new variable begins without values\n${dataset}$${newvar} <- NA`)}
      ${compute(newvar, choice, context)}
    `;
  },

  help: {
    title: 'Compute Variable(s)',
    r: 'help(ifelse, package=base)',
    body: `
**Description**

Gives a variable one of two values in each row, as a condition says. Where the condition is missing, so is the value.

**Usage**

    people <- people %>% mutate(group = ifelse(age < 18, "young", "grown up"))

**Arguments**

- \`test\`: the condition
- \`yes\`: the value where it holds; a text stands in quotes
- \`no\`: the value elsewhere

**Details**

In longer expressions factors count as numbers: write as.character(town) for the names of the towns.

**Package**

base

**Help**

For more, run \`help(ifelse, package=base)\`.`,
  },
});
