import { defineDialog, quoted, rCall, rString, srcVariableList } from '../base';
import { showTable } from '../base/results';
import { normalityHelp, testedVariables } from './normality';

export const shapiroWilkNormalityTestLegacy = defineDialog({
  id: 'shapiroWilkNormalityTestLegacy',
  title: 'Shapiro-Wilk Normality Test',
  name: 'Shapiro-Wilk Normality Test (Legacy)',
  icon: 'ti-square-letter-w',

  left: { content_var: srcVariableList({ action: 'move' }) },
  right: { tvarbox1: testedVariables },

  code: ({ tvarbox1 }, { dataset }) =>
    showTable(
      rCall('Kivo_Shapiro_Wilk_normality_test', {
        vars: `c(${quoted(tvarbox1)})`,
        dataset: rString(dataset),
      }),
    ),

  help: normalityHelp,
});
