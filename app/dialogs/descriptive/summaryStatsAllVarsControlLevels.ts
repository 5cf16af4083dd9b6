import { defineDialog } from '../base';
import { countedLevels, summarize, summaryHelp } from './summaries';

export const summaryStatsAllVarsControlLevels = defineDialog({
  id: 'summaryStatsAllVarsControlLevels',
  title: 'Summary Statistics, control levels',
  name: 'Summary Statistics, all variables, control levels (Legacy)',
  icon: 'ti-table',

  page: { levels: countedLevels },

  code: ({ levels }, { dataset }) =>
    summarize({ dataset, maxsum: levels, title: 'Summary for All Variables' }),

  help: { body: summaryHelp('all variables of the dataset', { levels: true }) },
});
