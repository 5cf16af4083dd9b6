import { checkbox, defineDialog, labelVar, r, rCall, srcVariableList, when } from '../base';
import { countedApart, levelCounts } from './levelCounts';
import {
  describedVariables,
  descriptivesHelp,
  furtherStatistics,
  statistics,
  summaryArguments,
} from './statistics';

export const UberSummary = defineDialog({
  id: 'UberSummary',
  title: 'Descriptives',
  name: 'Descriptives',
  icon: 'ti-sum',

  left: { content_var: srcVariableList({ action: 'move' }) },
  right: describedVariables,
  bottom: {
    label1: labelVar({ label: 'Options for numeric variables', h: 5 }),
    ...statistics('checked'),
    ...furtherStatistics,
    ...levelCounts,
    longTbl: checkbox({ label: 'Summary statistics in columns', state: 'checked' }),
  },

  code({ tvarbox1, tvarbox2, longTbl, ...chosen }, { dataset }) {
    const maxsum = countedApart(chosen.ChkboxShowOnlyTopFewFactors, chosen.txtNumTopFactorsToShow);
    return r`
      ${dataset} %>%
        ${when(tvarbox2.length, r`dplyr::group_by(${tvarbox2}) %>%`)}
        dplyr::select(${[...tvarbox1, ...tvarbox2]}) %>%
        ${rCall('KivoSummaryStats', { ...summaryArguments(chosen), maxsum, long_table: longTbl })} %>%
        KivoFormat()
    `;
  },

  help: {
    body: descriptivesHelp(`
people %>%
  dplyr::group_by(town) %>%
  dplyr::select(height, weight, town) %>%
  KivoSummaryStats(stats = c(mean = TRUE, sd = TRUE), maxsum = 30) %>%
  KivoFormat()`),
  },
});
