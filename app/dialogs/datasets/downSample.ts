import { defineDialog, newDataset, srcVariableList } from '../base';
import { balance, classVariable, seed } from './sampling';

export const downSample = defineDialog({
  id: 'downSample',
  title: 'Down Sample',
  name: 'Down Sample',
  icon: 'ti-arrow-down',
  description:
    'Down-Sampling Imbalanced Data. DownSample will randomly sample a data set so that all classes have the same frequency as the minority class',
  splitProcessing: false,

  head: { downsample: newDataset('Enter the name of the dataset', 'DownSample'), seed: seed() },
  left: { content_var: srcVariableList({ action: 'move' }) },
  right: { dependent: classVariable('Variable to down sample by') },

  code: (chosen, { dataset }) => balance('downSample', dataset, chosen),

  help: {
    r: 'help(createDataPartition, package="caret")',
    body: `
**Description**

Makes a dataset in which all classes of a variable are equally frequent: of each class only as many rows are kept, drawn
at random, as the smallest has.

**Usage**

    downSample(x, y, list = FALSE, yname = "Class")

**Arguments**

- \`x\`: the other variables
- \`y\`: the variable with the classes
- \`list\`: whether \`x\` and \`y\` come back apart
- \`yname\`: the name of the class variable in the result

**Details**

With the same seed the same rows are drawn again.

**Value**

A dataset with balanced classes.

**Examples**

    downSample(x = subset(iris, select = -Species), y = iris$Species, yname = "Species")

**Package**

caret

**Help**

For more, run \`help(downSample, package="caret")\`.`,
  },
});
