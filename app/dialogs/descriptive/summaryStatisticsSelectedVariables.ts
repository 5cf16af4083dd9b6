import { anyVariable, defineDialog, dstVariableList, srcVariableList } from '../base';
import { summarize, summaryHelp } from './summaries';

export const summaryStatisticsSelectedVariables = defineDialog({
  id: 'summaryStatisticsSelectedVariables',
  title: 'Summary Statistics, selected variables',
  name: 'Summary Statistics, selected variables (Legacy)',
  icon: 'ti-table-column',

  left: { content_var: srcVariableList({ action: 'move' }) },
  right: {
    subsetvars: dstVariableList({ label: 'Selected Variables', filter: anyVariable, required: true }),
  },

  code: ({ subsetvars }, { dataset }) =>
    summarize({ dataset, variables: subsetvars, maxsum: 'Inf', title: 'Summary By Variable' }),

  help: { title: 'Summary Statistics', body: summaryHelp('the variables that you choose') },
});
