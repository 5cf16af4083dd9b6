import { defineDialog, modelName, srcVariableList } from '../base';
import { dependentOutcome, fitLogisticModel, logisticHelp } from './logisticModel';
import { diagnosticPlots, independentVariables, weightsVariable } from './regression';

export const logisticRegression = defineDialog({
  id: 'logisticRegression',
  title: 'Logistic Regression',
  name: 'Logistic, basic',
  icon: 'ti-toggle-right',

  left: { content_var: srcVariableList({ action: 'move' }) },
  right: {
    modelname: modelName('Logistic1'),
    dependent: dependentOutcome(),
    independent: independentVariables(),
    generateplotchk: diagnosticPlots(),
    destination2: weightsVariable(),
  },

  code: ({ modelname, dependent, independent, generateplotchk, destination2 }, context) =>
    fitLogisticModel(
      {
        model: modelname,
        dependent,
        terms: independent.join(' + '),
        weights: destination2,
        plots: generateplotchk,
      },
      context,
    ),

  help: { r: "help(glm, package ='stats')", body: logisticHelp('other variables') },
});
