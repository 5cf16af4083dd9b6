import { defineDialog, labelVar, r, srcVariableList } from '../base';
import { datasetOverview } from './overview';
import {
  describedVariables,
  descriptivesHelp,
  furtherStatistics,
  statistics,
  summarizeNamed,
  summaryArguments,
} from './statistics';

const { skew, mad, kurtos, ...common } = statistics();

export const NumericalStatisticalAnalysis = defineDialog({
  id: 'NumericalStatisticalAnalysis',
  title: 'Summaries, numeric only',
  name: 'Numeric Variables Only (Legacy)',
  icon: 'ti-number-123',

  left: { content_var: srcVariableList({ action: 'move' }) },
  right: describedVariables,
  bottom: {
    label1: labelVar({ label: 'Options', h: 5 }),
    ...common,
    ...furtherStatistics,
  },

  code: ({ tvarbox1, tvarbox2, ...chosen }, { dataset }) => r`
    ${datasetOverview(dataset)}

    ${summarizeNamed(dataset, tvarbox1, tvarbox2, summaryArguments(chosen))}
  `,

  help: {
    body: descriptivesHelp(`
KivoSummaryStats(
  datasetColumnObjects = people[c("height", "weight")],
  groupByColumnObjects = people["town"],
  stats = c(mean = TRUE, sd = TRUE)) %>%
  KivoFormat()`),
  },
});
