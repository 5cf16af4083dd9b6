/** What the dialogs around R's `summary` have in common. */
import { columnsOf, dstVariableList, inputSpinner, r, rCall, when } from '../base';
import { showTable } from '../base/results';
import { datasetOverview } from './overview';

export const countedLevels = inputSpinner({
  label:
    'Specify the number of levels to display counts for factor variables. NOTE: Less frequent levels of factor variables are summarized in the (Other) category.',
  min: 1,
  max: 9999999,
  whole: true,
  value: 15,
  required: true,
});

export const groupingVariables = (label: string, { required = false } = {}) =>
  dstVariableList({ label, filter: 'String|Numeric|Date|Logical|Ordinal|Nominal', required });

interface Summary {
  dataset: string;
  /** All of them unless given. */
  variables?: string[];
  groups?: string[];
  /** How many levels of a factor are counted apart; as many as `summary` itself shows unless given. */
  maxsum?: string;
  title: string;
}

/** R text that tells the dataset's size and summarizes its variables. */
export function summarize({ dataset, variables, groups = [], maxsum = '', title }: Summary) {
  const data = variables ? columnsOf(dataset, variables) : dataset;
  // The other levels take a row of their own, and missing values, too.
  const rows = { maxsum: /\d/.test(maxsum) ? `${Number(maxsum) + 1} + anyNA(${data})` : maxsum };
  const summary = groups.length
    ? rCall('by', data, columnsOf(dataset, groups), 'base::summary', rows)
    : rCall('summary', data, rows);
  return r`
    ${datasetOverview(dataset, groups)}

    ${showTable(summary, title)}
  `;
}

/** `what` says which variables are summarized. */
export const summaryHelp = (what: string, { levels = false } = {}) => `
**Description**

Summarizes ${what}: numbers and dates by minimum, first quartile, median, mean, third quartile and maximum, factors and
logical variables by the count of each value. Missing values (NA) are counted.

${when(levels, 'You choose how many levels of a factor get a count of their own; all others are counted together as "(Other)".\n')}
**Usage**

    summary(people[c("height", "town")], maxsum = 16 + anyNA(people))
    by(people[c("height", "weight")], people["town"], base::summary)

**Arguments**

- \`maxsum\`: how many rows a factor may take, those of "(Other)" and of missing values included; \`Inf\` shows all levels

**Package**

base`;
