/** The statistics to choose from, and the R call that computes them. */
import {
  anyVariable,
  checkbox,
  columnsOf,
  dstVariableList,
  input,
  quoted,
  rCall,
  typedTexts,
  when,
} from '../base';
import { showTable } from '../base/results';

export const describedVariables = {
  tvarbox1: dstVariableList({ label: 'Selected variables', filter: anyVariable, required: true }),
  tvarbox2: dstVariableList({ label: 'Group by', filter: 'Numeric|Ordinal|Nominal' }),
};

/** The check boxes by their names in `KivoSummaryStats`; the usual ones may be ticked at first. */
export const statistics = (usual: 'checked' | '' = '') => ({
  min: checkbox({ label: 'Min', state: usual }),
  max: checkbox({ label: 'Max', state: usual }),
  mean: checkbox({ label: 'Mean', state: usual }),
  median: checkbox({ label: 'Median', state: usual }),
  sum: checkbox({ label: 'Sum' }),
  sd: checkbox({ label: 'Standard deviation' }),
  stderror: checkbox({ label: 'Std error of mean' }),
  skew: checkbox({ label: 'Skewness' }),
  mad: checkbox({ label: 'Median absolute deviation' }),
  kurtos: checkbox({ label: 'Kurtosis' }),
  iqr: checkbox({ label: 'Inter quartile range' }),
  quantile: checkbox({ label: 'Quartiles', state: usual }),
});

export const furtherStatistics = {
  probs: input({
    label: 'Specify quartiles (if quartile is selected)',
    allow_spaces: true,
    value: '0, 0.25, 0.5, 0.75, 1',
    style: 'dependant',
  }),
  addIsstatnames: input({
    label: 'Additional statistical function names comma separated, for e.g. var)',
    allow_spaces: true,
  }),
};

interface Chosen extends Record<string, unknown> {
  quantile: boolean;
  probs: string;
  addIsstatnames: string;
}

/** The arguments of `KivoSummaryStats` that say what to compute. */
export function summaryArguments({ quantile, probs, addIsstatnames, ...values }: Chosen) {
  const ticked = Object.keys(statistics()).filter((name) => values[name]);
  const stats = [...ticked, ...(quantile ? ['quantiles'] : [])].map((name) => [name, true]);
  return {
    stats: when(stats.length, rCall('c', Object.fromEntries(stats))),
    quantilesProbs: when(quantile, `c(${probs})`),
    additionalStats: when(addIsstatnames, `c(${quoted(typedTexts(addIsstatnames))})`),
  };
}

/** The R text of the older dialogs, which name the variables and the groups. */
export const summarizeNamed = (
  dataset: string,
  variables: string[],
  groups: string[],
  how: Record<string, string>,
) =>
  showTable(
    rCall('KivoSummaryStats', {
      datasetColumnObjects: columnsOf(dataset, variables),
      groupByColumnObjects: when(groups.length, columnsOf(dataset, groups)),
      ...how,
    }),
    'Numerical Statistical Analysis by Variable',
  );

export const descriptivesHelp = (usage: string) => `
**Description**

Describes variables: numbers and dates by the statistics that you choose, factors and texts by how often each value
occurs. With grouping variables, each group is described apart. Missing values are counted and left out.

**Usage**
${usage.replaceAll('\n', '\n    ')}

**Arguments**

- \`datasetColumnObjects\`, \`groupByColumnObjects\`: the variables and those that make the groups, where the data is not
  piped in
- \`stats\`: the statistics: min, max, mean, median, sum, sd (standard deviation), stderror (standard error of the mean),
  skew (0 when neither side has the longer tail), mad (median absolute deviation), kurtos (3 for a normal distribution),
  iqr (interquartile range) and quantiles
- \`quantilesProbs\`: the shares of the quantiles; 0.25 gives the value below which a quarter of the data lies
- \`additionalStats\`: names of further R functions that make one number of many, such as "var"
- \`maxsum\`: how many levels of a factor get a count of their own; 0 stands for all
- \`long_table\`: gives each statistic a column, which keeps the table narrow when there are many variables

**Value**

A table for each kind of variable.

**Package**

Kivora`;
