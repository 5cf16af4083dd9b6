import { defineDialog, dstVariable, numeric, r, srcVariableList } from '../base';
import { completeRows, rowsUsed, showTable } from '../base/results';
import { alternative, confidence, nullValue } from './hypothesis';
import { rankTest, testMethod, wilcoxonHelp } from './wilcoxonTest';

export const wilcoxonOneSample = defineDialog({
  id: 'wilcoxonOneSample',
  title: 'Wilcoxon Signed-Rank Test, one sample',
  name: 'Wilcoxon Test, one sample',
  icon: 'ti-circle-number-1',

  left: { content_var: srcVariableList({ action: 'move' }) },
  right: {
    tvarbox1: dstVariable({ label: 'Outcome', filter: numeric, required: true }),
    ...alternative('Alternative Hypothesis', {
      twosided: 'Median != mu',
      greater: 'Median > mu',
      less: 'Median < mu',
    }),
    ...testMethod,
    txtbox2: nullValue('Null hypothesis (mu)'),
    txtbox1: confidence('Confidence interval'),
  },

  code: ({ tvarbox1, ...how }, { dataset }) => r`
    ${showTable(
      `c(Median = median(${dataset}$${tvarbox1}, na.rm = TRUE))`,
      `Median of ${tvarbox1}`,
      rowsUsed(completeRows(dataset, [tvarbox1]), dataset),
    )}

    ${rankTest([`${dataset}$${tvarbox1}`], how)}
  `,

  help: { ...wilcoxonHelp, title: 'Wilcoxon Test, one sample' },
});
