import { defineDialog, r, srcVariableList } from '../base';
import { normalityHelp, testedVariables } from './normality';

export const shapiroWilkNormalityTest = defineDialog({
  id: 'shapiroWilkNormalityTest',
  title: 'Shapiro-Wilk Normality Test',
  name: 'Shapiro-Wilk Normality Test',
  icon: 'ti-letter-w',

  left: { content_var: srcVariableList({ action: 'move' }) },
  right: { tvarbox1: testedVariables },

  code: ({ tvarbox1 }, { dataset }) => r`
    ${dataset} %>%
      dplyr::select(${tvarbox1}) %>%
      Kivo_Shapiro_Wilk_normality_test() %>%
      KivoFormat()
  `,

  help: normalityHelp,
});
