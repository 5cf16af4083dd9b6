import { defineDialog, dstVariable, makesGroups, numeric, r, rCall, rString, srcVariableList } from '../base';
import { showTable } from '../base/results';
import { alternative, confidence } from './hypothesis';
import { variances } from './variances';

export const varianceTest2Samples = defineDialog({
  id: 'varianceTest2Samples',
  title: 'Variance Test, F-test',
  name: 'Variance Test, two samples',
  icon: 'ti-letter-f',

  left: { content_var: srcVariableList({ action: 'move' }) },
  right: {
    tvarbox1: dstVariable({ label: 'Response variable', filter: numeric, required: true }),
    tvarbox2: dstVariable({ label: 'Factor variable, with only two levels', ...makesGroups, required: true }),
    ...alternative('Alternative hypothesis', {
      test1: 'Difference != 0',
      test2: 'Difference > 0',
      test3: 'Difference < 0',
    }),
    txtbox1: confidence('Confidence level'),
  },

  code: ({ tvarbox1, tvarbox2, gpbox2, txtbox1 }, { dataset }) => r`
    ${variances(dataset, tvarbox1, [tvarbox2])}

    ${showTable(
      rCall('var.test', `${tvarbox1} ~ ${tvarbox2}`, {
        data: dataset,
        alternative: rString(gpbox2),
        'conf.level': txtbox1,
      }),
      '',
      rString('The ratio is that of the first variance above to the second.'),
    )}
  `,

  help: {
    r: 'help(var.test, package=stats)',
    body: `
**Description**

Tests whether a variable varies as much in one group as in another. The test is the ratio of the two variances; it needs
normally distributed values, more than most tests do.

**Usage**

    var.test(weight ~ sex, data = people, alternative = "two.sided", conf.level = 0.95)

**Arguments**

- \`formula\`, \`data\`: the variable and, behind the \`~\`, what makes the two groups
- \`ratio\`: the expected ratio of the variances; 1 unless given
- \`alternative\`: "two.sided", or "greater" or "less" for how the first group compares with the second
- \`conf.level\`: how sure the interval is to hold the true ratio

**Value**

The F statistic with its degrees of freedom, the p-value, and the ratio with its confidence interval.

**Package**

stats

**Help**

For more, run \`help(var.test, package = stats)\`.`,
  },
});
