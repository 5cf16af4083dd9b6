import { defineDialog, quoted, srcVariableList } from '../base';
import { showTable } from '../base/results';
import { countedVariables, frequencyHelp } from './frequencies';

export const frequencyTableLegacy = defineDialog({
  id: 'frequencyTableLegacy',
  title: 'Frequency Table (Legacy)',
  name: 'Frequencies (Legacy)',
  icon: 'ti-percentage',

  left: { content_var: srcVariableList({ action: 'move' }) },
  right: { subsetvars: countedVariables },

  code: ({ subsetvars }, { dataset }) =>
    showTable(`KivoFrequency(vars = c(${quoted(subsetvars)}), data = ${dataset})`),

  help: frequencyHelp,
});
