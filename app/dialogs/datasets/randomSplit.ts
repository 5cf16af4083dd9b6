import { checkbox, defineDialog } from '../base';
import { seed, splitDataset, trainingAndTest } from './sampling';

export const randomSplit = defineDialog({
  id: 'randomSplit',
  title: 'Random Split',
  name: 'Random Split',
  icon: 'ti-dice',
  splitProcessing: false,

  page: {
    ...trainingAndTest(),
    replace: checkbox({ label: 'Should sampling be with replacements' }),
    seed: seed(),
  },

  code: ({ split, replace, ...chosen }, { dataset }) =>
    splitDataset(
      dataset,
      chosen,
      `sample(nrow(${dataset}), size = floor(nrow(${dataset}) * ${split} / 100), replace = ${replace ? 'TRUE' : 'FALSE'})`,
    ),

  help: {
    r: 'help(sample, package="base")',
    body: `
**Description**

Splits the rows at random into a training dataset and a test dataset.

**Usage**

    sample(x, size, replace = FALSE)

**Arguments**

- \`x\`: the number of rows
- \`size\`: how many of them go to the training dataset
- \`replace\`: whether a row can be drawn more than once

**Details**

The test dataset holds every row that was not drawn. With the same seed the same rows are drawn again.

**Package**

base

**Help**

For more, run \`help(sample, package="base")\`.`,
  },
});
