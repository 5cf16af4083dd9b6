import { defineDialog, r, srcVariableList } from '../base';
import { countedVariables, frequencyHelp } from './frequencies';

export const frequencyTable = defineDialog({
  id: 'frequencyTable',
  title: 'Frequency Table',
  name: 'Frequencies',
  icon: 'ti-abacus',

  left: { content_var: srcVariableList({ action: 'move' }) },
  right: { subsetvars: countedVariables },

  code: ({ subsetvars }, { dataset }) => r`
    ${dataset} %>%
      dplyr::select(${subsetvars}) %>%
      KivoFrequency() %>%
      KivoFormat()
  `,

  help: frequencyHelp,
});
