import { defineDialog, srcVariableList } from '../base';
import { classVariable, seed, splitDataset, trainingAndTest } from './sampling';

export const stratifiedSample = defineDialog({
  id: 'stratifiedSample',
  title: 'Stratified Split',
  name: 'Stratified Split',
  icon: 'ti-stack-2',
  splitProcessing: false,

  head: { ...trainingAndTest(), seed: seed() },
  left: { content_var: srcVariableList({ action: 'move' }) },
  right: { dependent: classVariable('Variable to construct stratified samples from') },

  code: ({ dependent, split, ...chosen }, { dataset }) =>
    splitDataset(
      dataset,
      chosen,
      `caret::createDataPartition(${dataset}$${dependent}, p = ${split} / 100, list = FALSE)`,
    ),

  help: {
    r: 'help(createDataPartition, package="caret")',
    body: `
**Description**

Splits the rows at random into a training dataset and a test dataset, in which the classes of a variable are as frequent
as in the whole.

**Usage**

    createDataPartition(y, p = 0.5, list = TRUE)

**Arguments**

- \`y\`: the variable whose classes are kept in proportion
- \`p\`: the share of rows that goes to the training dataset
- \`list\`: whether the row numbers come as a list

**Details**

Numbers are grouped by their size first, and the rows are drawn from each group.

**Value**

The numbers of the rows for the training dataset.

**Package**

caret

**Help**

For more, run \`help(createDataPartition, package="caret")\`.`,
  },
});
