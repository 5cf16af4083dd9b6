import { anyVariable, dstVariableList } from '../base';

export const countedVariables = dstVariableList({
  label: 'Select variables',
  filter: anyVariable,
  required: true,
});

export const frequencyHelp = {
  title: 'Frequency Table',
  r: 'help(ftable, package=stats)',
  body: `
**Description**

Counts how often each value of a variable occurs, missing values included. Each variable gets a table.

**Usage**

    KivoFrequency(vars = c("town", "answer"), data = people) %>%
      KivoFormat()

**Arguments**

- \`vars\`, \`data\`: the variables and their dataset

**Value**

The count of each value, its share in all cases, and the share of all cases up to and including this value.

**Package**

Kivora`,
};
