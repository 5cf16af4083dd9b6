import { dstVariableList, numeric } from '../base';

export const testedVariables = dstVariableList({
  label: 'Select numeric variables',
  filter: numeric,
  required: true,
});

export const normalityHelp = {
  r: 'help(shapiro.test, package=stats)',
  body: `
**Description**

Tests whether a variable can come from a normal distribution, as many other tests take for granted. A small p-value speaks
against it. In small samples the test overlooks much, and in large ones it finds differences that do not matter: look at a
Q-Q plot, too.

**Usage**

    shapiro.test(people$height)

**Arguments**

- \`x\`: a numeric vector with 3 to 5000 values; missing values are left out

**Value**

The statistic W, which is 1 for values that follow the normal distribution as closely as can be, and the p-value.

**Package**

stats

**Help**

For more, run \`help(shapiro.test, package = stats)\`.`,
};
