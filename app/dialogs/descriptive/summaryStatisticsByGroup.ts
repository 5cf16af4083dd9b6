import { defineDialog, dstVariableList, srcVariableList } from '../base';
import { groupingVariables, summarize, summaryHelp } from './summaries';

export const summaryStatisticsByGroup = defineDialog({
  id: 'summaryStatisticsByGroup',
  title: 'Summary Statistics By Group',
  name: 'Summary Statistics By Group (Legacy)',
  icon: 'ti-users-group',

  left: { content_var: srcVariableList({ action: 'move' }) },
  right: {
    tvarbox1: dstVariableList({
      label: 'Selected variables',
      filter: 'Numeric|Date|Ordinal|Nominal|Scale',
      required: true,
    }),
    tvarbox2: groupingVariables('Group by', { required: true }),
  },

  code: ({ tvarbox1, tvarbox2 }, { dataset }) =>
    summarize({ dataset, variables: tvarbox1, groups: tvarbox2, title: 'Summary Statistics by Group' }),

  help: { body: summaryHelp('variables in each group') },
});
