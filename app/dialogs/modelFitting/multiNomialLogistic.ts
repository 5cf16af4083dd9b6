import {
  columnsOf,
  compareLevels,
  defineDialog,
  formulaBuilder,
  isScale,
  modelName,
  notesForScoring,
  r,
  rCall,
  refineModel,
  srcVariableList,
  when,
  withUsedLevels,
} from '../base';
import { showTable, steps } from '../base/results';
import { dependentOutcome } from './logisticModel';
import { weightsVariable } from './regression';

export const multiNomialLogistic = defineDialog({
  id: 'multiNomialLogistic',
  title: 'Multinomial Logit',
  name: 'Multinomial Logit',
  icon: 'ti-arrows-split',

  left: { content_var: srcVariableList({ action: 'move' }) },
  right: {
    modelname: modelName('MLM'),
    dependent: dependentOutcome(),
    formula: formulaBuilder({ required: true }),
    destination2: weightsVariable(),
  },

  code: ({ modelname, dependent, formula, destination2 }, context) =>
    steps({
      ...compareLevels(formula, context),
      'Fit the model': [
        `${modelname} <- ${rCall('nnet::multinom', `${dependent} ~ ${formula}`, {
          data: withUsedLevels(context, `${dependent} ~ ${formula}`, destination2),
          weights: destination2,
          'na.action': 'na.exclude',
          model: true,
          Hess: true,
          trace: false,
        })}`,
      ],
      ...refineModel(modelname),
      'Its coefficients, and whether they differ from zero': [
        r`
          local({
            summary <- summary(${modelname})
            KivoFormat(summary)
            z <- summary$coefficients / summary$standard.errors
            KivoFormat(z, singleTableOutputHeader = "Coefficients/Std. Errors")
            KivoFormat(2 * pnorm(-abs(z)), singleTableOutputHeader = "2-tailed Z test", perTableFooter = "P-values")
          })`,
      ],
      'By what factor does each term change the odds against the first level?': [
        showTable(
          `exp(coef(${modelname}))`,
          'Exponentiated Coefficients',
          when(
            isScale(dependent, context.columns),
            `KivoGroupNote(${columnsOf(context.dataset, [dependent])})`,
          ),
        ),
      ],
      '': [notesForScoring({ model: modelname, dataset: context.dataset, dependent })],
    }),

  help: {
    title: 'Multi-nomial Logit',
    r: 'help(multinom, package=nnet)',
    body: `
**Description**

Explains an outcome of several kinds without an order, such as the way to work: on foot, by bus, by car. The first level is
what the others are compared with.

**Usage**

    nnet::multinom(way ~ distance + age, data = people, weights = w, na.action = na.exclude, model = TRUE, Hess = TRUE)

**Arguments**

- \`formula\`: the outcome, and behind the \`~\` the terms that explain it
- \`weights\`: a variable that says how many cases each row stands for
- \`na.action\`: rows with missing values are left out of the fit
- \`model\`, \`Hess\`: keep the data, and what the standard errors are computed from

**Results**

Each level but the first has a row of coefficients.

- The coefficients and their standard errors; the residual deviance and AIC, which are smaller for a better model
- The coefficients divided by their standard errors, and the p-values of these ratios
- The exponentiated coefficients: by what factor the odds of this level against the first one change when a term grows by
  one

**Package**

nnet

**Help**

For more, run \`help(multinom, package = nnet)\`.`,
  },
});
