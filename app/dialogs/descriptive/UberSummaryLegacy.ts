import { defineDialog, labelVar, srcVariableList } from '../base';
import { countedApart, levelCounts } from './levelCounts';
import {
  describedVariables,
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
  icon: 'ti-history',

  left: { content_var: srcVariableList({ action: 'move' }) },
  right: describedVariables,
  bottom: {
    label1: labelVar({ label: 'Options for numeric variables', h: 5 }),
    ...statistics(),
    ...furtherStatistics,
    ...levelCounts,
  },

  code: ({ tvarbox1, tvarbox2, ...chosen }, { dataset }) =>
    summarizeNamed(dataset, tvarbox1, tvarbox2, {
      ...summaryArguments(chosen),
      maxsum: countedApart(chosen.ChkboxShowOnlyTopFewFactors, chosen.txtNumTopFactorsToShow),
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
