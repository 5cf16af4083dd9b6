import { anyVariable, defineDialog, dstVariableList, srcVariableList } from '../base';
import { levelCounts } from './levelCounts';
import { groupingVariables, summarize, summaryHelp } from './summaries';

export const summaryStatisticsByGroupNew = defineDialog({
  id: 'summaryStatisticsByGroupNew',
  title: 'Summary Statistics(old)',
  name: 'Summary Statistics (Legacy)',
  icon: 'ti-clipboard-text',

  left: { content_var: srcVariableList({ action: 'move' }) },
  right: {
    tvarbox1: dstVariableList({ label: 'Selected variables', filter: anyVariable, required: true }),
    tvarbox2: groupingVariables('Group by'),
    ...levelCounts,
  },

  code: ({ tvarbox1, tvarbox2, ChkboxShowOnlyTopFewFactors, txtNumTopFactorsToShow }, { dataset }) =>
    summarize({
      dataset,
      variables: tvarbox1,
      groups: tvarbox2,
      maxsum: ChkboxShowOnlyTopFewFactors ? txtNumTopFactorsToShow : 'Inf',
      title: tvarbox2.length ? 'Summary Statistics by Group' : 'Summary By Variable',
    }),

  help: { title: 'Summary Statistics', body: summaryHelp('variables, also by group', { levels: true }) },
});
