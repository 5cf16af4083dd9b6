/** What the dialogs have in common that fit a regression. */
import { anyVariable, checkbox, dstVariable, dstVariableList, r, rString } from '../base';

export const independentVariables = () =>
  dstVariableList({
    label: 'Independent variable(s)',
    filter: 'String|Numeric|Logical|Ordinal|Nominal|Scale',
    required: true,
  });

export const weightsVariable = () =>
  dstVariable({ label: 'Specify a variable with weights', filter: anyVariable });

export const diagnosticPlots = () =>
  checkbox({ label: 'Plot residuals vs fitted, normal Q-Q , scale-location and residuals vs leverage' });

/** R text that writes a model down, first in general, then with its coefficients. */
export const showEquations = (model: string) => r`
  KivoFormat(KivoEquation(${model}))
  KivoFormat(KivoEquation(${model}, estimates = TRUE))`;

/** R text that shows by what factor each variable changes the odds, or the mean on a log scale. */
export const showFactors = (model: string, head: string, title: string) => r`
  broom::tidy(${model}, exponentiate = TRUE, conf.int = TRUE) %>%
    dplyr::select(Term = term, ${head} = estimate, "2.5 %" = conf.low, "97.5 %" = conf.high) %>%
    KivoFormat(singleTableOutputHeader = ${rString(title)})`;
