import { anyVariable, defineDialog, dstVariableList, srcVariableList } from '../base';
import { countedLevels, summarize, summaryHelp } from './summaries';

export const sumStatsSelectVarsCtrlLevels = defineDialog({
  id: 'sumStatsSelectVarsCtrlLevels',
  title: 'Summary Statistics (Selected variables)',
  name: 'Summary Statistics, selected variables, control levels (Legacy)',
  icon: 'ti-table-options',

  left: { content_var: srcVariableList({ action: 'move' }) },
  right: {
    subsetvars: dstVariableList({ label: 'Selected Variables', filter: anyVariable, required: true }),
    levels: countedLevels,
  },

  code: ({ subsetvars, levels }, { dataset }) =>
    summarize({ dataset, variables: subsetvars, maxsum: levels, title: 'Summary By Variable' }),

  help: {
    title: 'Summary Statistics (Control levels)',
    body: summaryHelp('the variables that you choose', { levels: true }),
  },
});
