/** What the dialogs share that classify rows by their nearest neighbors. */
import type { ColumnProperties } from '../../shared/backend';
import { columnsOf, input, inputSpinner, isScale, r, rCall, rString } from '../base';

/** Decides between neighbors that are equally near. */
export const seed = () =>
  input({
    label: 'Set Seed',
    whole: true,
    type: 'numeric',
    allow_spaces: true,
    value: '123',
    placeholder: 'Enter a value for seed',
  });

export const numberOfNeighbors = () =>
  inputSpinner({
    label:
      'No. of neighbors (When a value is not specified, default is set to the square root of the number of observations in dataset)',
    min: 0,
    max: 9999999,
    whole: true,
  });

/** The prefix of the new variable with the predictions. */
export const prefix = (label: string) => input({ label, type: 'character', required: true });

interface Classify {
  dataset: string;
  training: string;
  /** The dataset that gets the predictions. */
  test: string;
  chosen: { dependentvar: string; independentvars: string[]; noneighbhors: string; predictedValues: string };
}

/** The name of the new variable with the predictions. */
export const predicted = (chosen: { predictedValues: string; dependentvar: string }) =>
  `${chosen.predictedValues}${chosen.dependentvar}`;

export const classify = ({ dataset, training, test, chosen }: Classify) => r`
  ${test}$${predicted(chosen)} <- ${rCall('knn', {
    train: columnsOf(training, chosen.independentvars),
    test: columnsOf(test, chosen.independentvars),
    cl: `factor(${training}$${chosen.dependentvar})`,
    k: chosen.noneighbhors || `floor(sqrt(nrow(${dataset})))`,
  })}`;

const aboutNumbers =
  'The dependent variable holds many different numbers, and each counts as a class of its own: a row gets the number of one neighbor, not the mean of all. To predict numbers, choose K Nearest Neighbors in Model Tuning.';

/** Nobody wants a price to be that of a single neighbor, drawn at random. */
export const warnOfNumbers = (dataset: string, dependent: string, columns: ColumnProperties[]) =>
  isScale(dependent, columns)
    ? [`if (dplyr::n_distinct(${dataset}$${dependent}) > 20) KivoFormat(${rString(aboutNumbers)})`]
    : [];

export const nearestNeighborsHelp = (description: string, results: string) => `
**Description**

${description}

The neighbors of a row are the rows of the training data whose independent variables are most alike. Distances are only
comparable when the variables are: standardize them first (Variables > Standardize), and dummy code factors (Variables > Compute >
Dummy Code).

**Usage**

    knn(train, test, cl, k = 1)

**Arguments**

- \`train\`: the independent variables of the training data
- \`test\`: the same variables of the rows to classify
- \`cl\`: the class of each row of the training data
- \`k\`: how many neighbors have a say. Few follow every detail of the data, many smooth it out

**Results**

${results}

**Package**

class, caret

**Help**

For more, run \`help(knn, package = class)\`.`;
