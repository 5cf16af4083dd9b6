import { defineDialog, formulaBuilder, modelName, srcVariableList } from '../base';
import { dependentOutcome, fitLogisticModel, logisticHelp } from './logisticModel';
import { diagnosticPlots, weightsVariable } from './regression';

export const logisticRegressionFormula = defineDialog({
  id: 'logisticRegressionFormula',
  title: 'Logistic Regression',
  name: 'Logistic, advanced',
  icon: 'ti-math-function-y',

  left: { content_var: srcVariableList({ action: 'move' }) },
  right: {
    modelname: modelName('Logistic1'),
    dependent: dependentOutcome(),
    formula: formulaBuilder({ required: true }),
    generateplotchk: diagnosticPlots(),
    destination2: weightsVariable(),
  },

  code: ({ modelname, dependent, formula, generateplotchk, destination2 }, context) =>
    fitLogisticModel(
      {
        model: modelname,
        dependent,
        terms: formula,
        weights: destination2,
        plots: generateplotchk,
      },
      context,
    ),

  help: { r: "help(glm, package ='stats')", body: logisticHelp('terms that you build as a formula') },
});
