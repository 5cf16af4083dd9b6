/** What the tests of proportions have in common. */
import { checkbox, inputSpinner } from '../base';
import { alternative, confidence } from './hypothesis';

export const hypotheses = {
  ...alternative('Alternative hypothesis', {
    twosided: 'Population mean != mu',
    greater: 'Population mean > mu',
    less: 'Population mean < mu',
  }),
  txtbox1: confidence('Confidence level'),
};

export const nullProportion = inputSpinner({
  label: 'Null hypothesis (mu in range 0-1)',
  min: 0,
  max: 1,
  step: 0.01,
  value: 0.5,
});

export const continuityCorrection = checkbox({ label: 'With continuity correction' });

/** For a variable with two values. */
export const twoValued = 'Numeric|Logical|Ordinal|Nominal|Scale';

export const proportionHelp = {
  r: 'help(prop.test, package=stats)',
  body: `
**Description**

Compares how often something occurs. With one group, its proportion is compared with the one that you expect; with
several, their proportions are compared with each other. What counts is the first level of the variable, or its smallest
value; of the numbers 0 and 1, it is 1, whose share is their mean.

**Usage**

    prop.test(x, n, p = NULL, alternative = "two.sided", conf.level = 0.95, correct = TRUE)

**Arguments**

- \`x\`: a table with a row for each group; its two columns count the successes and the failures
- \`p\`: the expected proportion
- \`alternative\`: "two.sided", or "greater" or "less" where only one direction matters; with more than two groups, R
  takes it as two-sided
- \`conf.level\`: how sure the interval is to hold the true proportion, or the difference of two
- \`correct\`: whether the test allows for counts being whole numbers; it is then more careful

**Details**

The test needs a handful of successes and failures in each group. For small samples of one group, use the exact binomial
test.

**Value**

The test statistic, its degrees of freedom, the p-value, the proportions and, for up to two groups, a confidence interval.

**Package**

stats

**Help**

For more, run \`help(prop.test, package = stats)\`.`,
};
