import { columnsOf, defineDialog, dstVariable, numeric, r, srcVariableList } from '../base';
import { completeRows, rowsUsed, showTable } from '../base/results';
import { alternative, confidence, nullValue } from './hypothesis';
import { rankTest, testMethod, wilcoxonHelp } from './wilcoxonTest';

export const pairedWilcoxon = defineDialog({
  id: 'pairedWilcoxon',
  title: 'Wilcoxon Test, paired samples',
  name: 'Wilcoxon Test, paired samples',
  icon: 'ti-arrows-left-right',

  left: { content_var: srcVariableList({ action: 'move' }) },
  right: {
    tvarbox1: dstVariable({ label: 'First Variable (one)', filter: numeric, required: true }),
    tvarbox2: dstVariable({ label: 'Second Variable (one)', filter: numeric, required: true }),
    ...alternative('Alternative Hypothesis', {
      twosided: 'Difference != mu',
      greater: 'Difference > mu',
      less: 'Difference < mu',
    }),
    ...testMethod,
    txtbox2: nullValue('Null hypothesis (mu)'),
    txtbox1: confidence('Confidence interval'),
  },

  code({ tvarbox1, tvarbox2, ...how }, { dataset }) {
    const [first, second] = [`${dataset}$${tvarbox1}`, `${dataset}$${tvarbox2}`] as const;
    return r`
      ${showTable(
        `c(Median_difference = median(${first} - ${second}, na.rm = TRUE))`,
        'Median Difference',
        rowsUsed(completeRows(dataset, [tvarbox1, tvarbox2]), dataset),
        `KivoLongNote(${columnsOf(dataset, [tvarbox1, tvarbox2])})`,
      )}

      ${rankTest([first, second], how)}
    `;
  },

  help: wilcoxonHelp,
});
