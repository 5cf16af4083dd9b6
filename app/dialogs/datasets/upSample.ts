import { defineDialog, newDataset, srcVariableList } from '../base';
import { balance, classVariable, seed } from './sampling';

export const upSample = defineDialog({
  id: 'upSample',
  title: 'Up Sample',
  name: 'Up Sample',
  icon: 'ti-arrow-up',
  splitProcessing: false,

  head: { downsample: newDataset('Enter the name of the dataset', 'UpSample'), seed: seed() },
  left: { content_var: srcVariableList({ action: 'move' }) },
  right: { dependent: classVariable('Variable to up sample by') },

  code: (chosen, { dataset }) => balance('upSample', dataset, chosen),

  help: {
    r: 'help(createDataPartition, package="caret")',
    body: `
**Description**

Makes a dataset in which all classes of a variable are equally frequent: rows of the smaller classes are drawn again at
random until each has as many as the largest.

**Usage**

    upSample(x, y, list = FALSE, yname = "Class")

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

    upSample(x = subset(iris, select = -Species), y = iris$Species, yname = "Species")

**Package**

caret

**Help**

For more, run \`help(upSample, package="caret")\`.`,
  },
});
