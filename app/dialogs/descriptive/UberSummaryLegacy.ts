import { anyVariable, defineDialog, dstVariableList, labelVar, srcVariableList } from '../base';
import { levelCounts } from './levelCounts';
import {
  descriptivesHelp,
  furtherStatistics,
  statistics,
  summarizeNamed,
  summaryArguments,
} from './statistics';

export const UberSummaryLegacy = defineDialog({
  id: 'UberSummaryLegacy',
  title: 'Descriptives',
  name: 'Descriptives (Legacy)',
  icon: 'ti-sum',

  left: { content_var: srcVariableList({ action: 'move' }) },
  right: {
    tvarbox1: dstVariableList({ label: 'Selected variables', filter: anyVariable, required: true }),
    tvarbox2: dstVariableList({ label: 'Group by', filter: 'Numeric|Ordinal|Nominal' }),
  },
  bottom: {
    label1: labelVar({ label: 'Options for numeric variables', h: 5 }),
    ...statistics(),
    ...furtherStatistics,
    ...levelCounts,
  },

  code: ({ tvarbox1, tvarbox2, ...chosen }, { dataset }) =>
    summarizeNamed(dataset, tvarbox1, tvarbox2, {
      ...summaryArguments(chosen),
      maxsum: chosen.ChkboxShowOnlyTopFewFactors ? chosen.txtNumTopFactorsToShow : '0',
    }),

  help: {
    body: descriptivesHelp(`
KivoSummaryStats(
  datasetColumnObjects = people[c("height", "weight")],
  groupByColumnObjects = people["town"],
  stats = c(mean = TRUE, sd = TRUE), maxsum = 30) %>%
  KivoFormat()`),
  },
});
