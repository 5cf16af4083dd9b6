import { anyVariable, defineDialog, dstVariableList, quoted, rCall, srcVariableList, when } from '../base';
import { showTable } from '../base/results';
import { allLevelsNote, countedApart, frequentLevels, onlyFrequent } from './levelCounts';
import { groupingVariables, summaryHelp } from './summaries';

export const summaryStatisticsByGroupLatest = defineDialog({
  id: 'summaryStatisticsByGroupLatest',
  title: 'Summary Statistics',
  name: 'Summary Statistics (Legacy)',
  icon: 'ti-report-analytics',

  left: { content_var: srcVariableList({ action: 'move' }) },
  right: {
    tvarbox1b: dstVariableList({ label: 'Selected variables', filter: anyVariable, required: true }),
    tvarbox2b: groupingVariables('Group by'),
    ChkboxShowOnlyTopFewFactorsb: onlyFrequent('txtNumTopFactorsToShowb'),
    txtNumTopFactorsToShowb: frequentLevels,
    label3: allLevelsNote,
  },

  code: ({ tvarbox1b, tvarbox2b, ChkboxShowOnlyTopFewFactorsb, txtNumTopFactorsToShowb }, { dataset }) =>
    showTable(
      rCall('KivoVariableSummaryStats', {
        data: dataset,
        vars: `c(${quoted(tvarbox1b)})`,
        group_by_vars: when(tvarbox2b.length, `c(${quoted(tvarbox2b)})`),
        maxsum: countedApart(ChkboxShowOnlyTopFewFactorsb, txtNumTopFactorsToShowb),
      }),
      'Summary Statistics by Group',
    ),

  help: { body: summaryHelp('variables, also by group', { levels: true }) },
});
