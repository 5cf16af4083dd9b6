/** The dialogs on correlation matrices. */
import {
  checkbox,
  defineDialog,
  dstVariableList,
  labelVar,
  numeric,
  radioButton,
  rString,
  srcVariableList,
  ticked,
} from '../base';

interface How {
  /** The arguments for the matrix, and for the charts that are wanted. */
  matrix: Record<string, string>;
  charts?: Record<string, string | boolean>;
}

interface Own {
  id: string;
  name: string;
  icon: string;
  write(dataset: string, variables: string[], how: How): string;
}

export const correlationTest = ({ id, name, icon, write }: Own) =>
  defineDialog({
    id,
    title: 'Correlation Test',
    name,
    icon,

    left: { content_var: srcVariableList({ action: 'move' }) },
    right: {
      tvarbox1: dstVariableList({
        label: 'Selected variables (at least two)',
        filter: numeric,
        required: true,
      }),
      lable1: labelVar({ label: 'Type of correlation', h: 6 }),
      pearson: radioButton({ no: 'gpbox2', label: 'Pearson', value: 'Pearson', state: 'checked' }),
      spearman: radioButton({ no: 'gpbox2', label: 'Spearman', value: 'Spearman' }),
      lable2: labelVar({ label: 'Options to handle missing values', h: 6 }),
      completeCases: radioButton({
        no: 'gpbox1',
        label: 'Only complete cases',
        value: 'complete.obs',
        state: 'checked',
      }),
      pairwiseComplete: radioButton({
        no: 'gpbox1',
        label: 'Pairwise complete cases',
        value: 'pairwise.complete.obs',
      }),
      lable3: labelVar({ label: 'Show P value', h: 6 }),
      adjP: radioButton({ no: 'gpbox3', label: 'Adjusted P value', value: 'adjP', state: 'checked' }),
      unAdjP: radioButton({ no: 'gpbox3', label: 'Un-Adjusted P value', value: 'unAdjP' }),
      bothP: radioButton({ no: 'gpbox3', label: 'Both P values', value: 'bothP' }),
      visualizeCorrelation: checkbox({ label: 'Visualize correlation matrix' }),
      plotweb: checkbox({ label: 'Visualize webPlot' }),
    },

    code({ tvarbox1, gpbox1, gpbox2, gpbox3, visualizeCorrelation, plotweb }, { dataset }) {
      const shared = { correlationType: rString(gpbox2), missingValues: rString(gpbox1) };
      const charts = ticked({ visualizeCorrelation, plotWeb: plotweb });
      return write(dataset, tvarbox1, {
        matrix: { ...shared, pValue: rString(gpbox3) },
        charts: Object.keys(charts).length ? { ...shared, ...charts } : undefined,
      });
    },

    help: {
      title: 'Correlation Analysis',
      r: 'help(rcorr.adjust, package=RcmdrMisc)',
      body: `
**Description**

Tells how closely variables go together, two at a time: 1 when one rises evenly with the other, -1 when one falls as the
other rises, 0 when neither tells anything of the other.

**Usage**

    people %>%
      dplyr::select(height, weight, age) %>%
      KivoCorrelationMatrix(correlationType = "Pearson", missingValues = "complete.obs", pValue = "adjP") %>%
      KivoFormat()

**Arguments**

- \`correlationType\`: "Pearson" looks for straight lines; "Spearman" takes ranks, and so finds any steady rise or fall
- \`missingValues\`: "complete.obs" uses only the rows without any missing value, "pairwise.complete.obs" for each pair of
  variables all rows that have both
- \`pValue\`: "unAdjP" for p-values as they are, "adjP" for those adjusted by Holm's method, or "bothP". Among many pairs,
  some look related by chance; the adjustment makes up for that.

**Value**

The correlations, their p-values and, where they differ, the numbers of rows behind them.

**Package**

Kivora`,
    },
  });
