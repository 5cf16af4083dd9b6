import { defineDialog, dstVariable, makesGroups, numeric, r, srcVariableList } from '../base';
import { describeGroups, showTable } from '../base/results';
import { alternative, confidence, nullValue } from './hypothesis';
import { rankTest, testMethod, wilcoxonHelp } from './wilcoxonTest';

export const wilcoxonMannWhitney = defineDialog({
  id: 'wilcoxonMannWhitney',
  title: 'Wilcoxon Test, independent samples',
  name: 'Wilcoxon Test, Independent Samples',
  icon: 'ti-circle-number-2',

  left: { content_var: srcVariableList({ action: 'move' }) },
  right: {
    tvarbox1: dstVariable({ label: 'Response Variable (one)', filter: numeric, required: true }),
    tvarbox2: dstVariable({ label: 'Factor (one) with only two levels', ...makesGroups, required: true }),
    ...alternative('Alternative Hypothesis', {
      twosided: 'Group1 - Group2 != mu',
      greater: 'Group1 - Group2 > mu',
      less: 'Group1 - Group2 < mu',
    }),
    ...testMethod,
    txtbox2: nullValue('Null hypothesis (mu)'),
    txtbox1: confidence('Confidence interval'),
  },

  code: ({ tvarbox1, tvarbox2, ...how }, { dataset }) => r`
    ${showTable(
      describeGroups({
        dataset,
        by: [tvarbox2],
        of: tvarbox1,
        withValues: true,
        statistics: { n: 'sum(!is.na(%))', Median: 'median(%, na.rm = TRUE)' },
      }),
      'Summary Statistics',
    )}

    ${rankTest([`${tvarbox1} ~ ${tvarbox2}`], how, dataset)}
  `,

  help: wilcoxonHelp,
});
