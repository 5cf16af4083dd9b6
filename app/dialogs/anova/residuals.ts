import { r, rString } from '../base';

/** R text that plots what a model leaves unexplained. */
export const residualPlot = (title: string, model = 'KivoModel') => r`
  plot(
    fitted(${model}),
    resid(${model}),
    xlab = "Fitted",
    ylab = "Residuals",
    main = ${rString(title)})`;
