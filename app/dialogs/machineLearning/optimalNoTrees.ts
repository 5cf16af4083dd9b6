import { defineDialog, labelVar, r, rCall, srcVariableList } from '../base';
import { sameDraws, showTable } from '../base/results';
import { count, forestVariables, learnFrom, triedAtEachSplit } from './forests';

export const optimalNoTrees = defineDialog({
  id: 'optimalNoTrees',
  title: 'Optimal No of Trees',
  name: 'Optimize Random Forest',
  icon: 'ti-plant-2',

  left: { content_var: srcVariableList({ action: 'copy' }) },
  right: {
    ...forestVariables(),
    label1: labelVar({ label: 'Tree simulating settings', h: 6 }),
    startval: count('Start value', 200),
    endval: count('End value', 500),
    stepval: count('Step value', 50),
    mtry: triedAtEachSplit(2),
  },

  code: ({ startval, endval, stepval, mtry, ...chosen }, { dataset, columns }) => r`
    require(randomForest)

    ${sameDraws}
    ${showTable(
      rCall('KivoMultiRandomForest', {
        ...learnFrom(dataset, chosen, columns),
        startval,
        endval,
        stepval,
        mtry,
      }),
      'Results',
    )}`,

  help: {
    r: "help(randomForest,package='randomForest')",
    body: `
**Description**

Tells how the error of a random forest depends on the number of its trees. More trees never harm, but take time: take the number from
which on the error stays about the same.

**Usage**

    KivoMultiRandomForest(x, y, startval = 200, endval = 500, stepval = 50, mtry = 2)

**Arguments**

- \`x\`, \`y\`: the independent variables and the dependent one
- \`startval\`, \`endval\`, \`stepval\`: the numbers of trees to compare, such as 200, 250, ... 500
- \`mtry\`: how many variables are tried at each split

**Results**

The out-of-bag error for each number of trees: the share of rows that are classified wrongly, or the mean squared error of a number.

**Package**

randomForest, Kivora`,
  },
});
