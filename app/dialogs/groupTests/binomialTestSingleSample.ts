import { defineDialog, dstVariable, rCall, rString, srcVariableList } from '../base';
import { hypotheses, nullProportion, twoValued } from './proportion';

export const binomialTestSingleSample = defineDialog({
  id: 'binomialTestSingleSample',
  title: 'Single Sample Exact Binomial Test',
  name: 'Binomial Test',
  icon: 'ti-coin',

  left: { content_var: srcVariableList({ action: 'move' }) },
  right: {
    tvarbox1: dstVariable({ label: 'Factor (one) with 2 levels only', filter: twoValued, required: true }),
    ...hypotheses,
    txtbox2: nullProportion,
  },

  code: ({ tvarbox1, gpbox2, txtbox1, txtbox2 }, { dataset }) =>
    rCall('KivoTestShare', `~ ${tvarbox1}`, dataset, 'stats::binom.test', {
      alternative: rString(gpbox2),
      p: txtbox2,
      'conf.level': txtbox1,
    }),

  help: {
    title: 'Exact Binomial Test',
    r: 'help(binom.test, package=stats)',
    body: `
**Description**

Tests whether something occurs as often as you expect, such as heads in half of all throws. What counts is the first level
of the variable, or its smallest value; of the numbers 0 and 1, it is 1, whose share is their mean. The test is exact, also for
small samples.

**Usage**

    binom.test(x, p = 0.5, alternative = "two.sided", conf.level = 0.95)

**Arguments**

- \`x\`: how often it has occurred and how often not
- \`p\`: the expected proportion
- \`alternative\`: "two.sided", or "greater" or "less" where only one direction matters
- \`conf.level\`: how sure the interval is to hold the true proportion

**Details**

The interval is that of Clopper and Pearson. It is at least as sure as \`conf.level\` says, and often wider than needed.

**Value**

The p-value, and the proportion with its confidence interval.

**Package**

stats

**Help**

For more, run \`help(binom.test, package = stats)\`.`,
  },
});
