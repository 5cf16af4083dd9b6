import { checkbox, defineDialog, inputSpinner, r, rCall, srcVariableList } from '../base';
import { sameDraws, showTable } from '../base/results';
import { count, forestVariables, learnFrom } from './forests';

export const tuneRandomForest = defineDialog({
  id: 'tuneRandomForest',
  title: 'Tune Random Forest Model',
  name: 'Tune Random Forest',
  icon: 'ti-adjustments',

  left: { content_var: srcVariableList({ action: 'move' }) },
  right: {
    ...forestVariables(),
    ntreetry: count('No. of trees to try', 50),
    stepfactor: inputSpinner({
      label: 'Step factor',
      min: 1,
      max: 999999999,
      step: 1,
      value: 2,
      required: true,
    }),
    improve: inputSpinner({
      label: 'Improve',
      min: 0,
      max: 999999999,
      step: 0.01,
      value: 0.05,
      required: true,
    }),
    trace: checkbox({ label: 'Trace' }),
    plot: checkbox({ label: 'Plot' }),
  },

  code({ ntreetry, stepfactor, improve, trace, plot, ...chosen }, { dataset, columns }) {
    const tune = `KivoTuning <- ${rCall('tuneRF', {
      ...learnFrom(dataset, chosen, columns),
      ntreeTry: ntreetry,
      stepFactor: stepfactor,
      improve,
      trace,
      plot,
    })}`;
    // Its steps are printed also without a trace, as bare figures.
    return r`
      require(randomForest)

      ${sameDraws}
      ${trace ? tune : rCall('invisible', rCall('capture.output', tune))}
      ${showTable('data.frame(KivoTuning, row.names = NULL)', 'Tuning Results')}
      rm(KivoTuning)`;
  },

  help: {
    r: "help(tuneRF,package='randomForest')",
    body: `
**Description**

Looks for the number of variables that a random forest should try at each split (\`mtry\`). It begins with the usual number and goes on
with more and with fewer, as long as that pays.

**Usage**

    tuneRF(x, y, ntreeTry = 50, stepFactor = 2, improve = 0.05, trace = TRUE, plot = TRUE)

**Arguments**

- \`x\`, \`y\`: the independent variables and the dependent one
- \`ntreeTry\`: the number of trees of each forest
- \`stepFactor\`: by what the number of variables is multiplied or divided at each step
- \`improve\`: by what share the error must fall to go on; 0.05 is 5 %
- \`trace\`: tells the error of each step
- \`plot\`: draws the errors

**Results**

The out-of-bag error for each number of variables tried. Take the one with the least error for the Random Forest dialog. Each step also
prints by what share the error has fallen, and what was asked for.

**Package**

randomForest

**Help**

For more, run \`help(tuneRF, package = randomForest)\`.`,
  },
});
