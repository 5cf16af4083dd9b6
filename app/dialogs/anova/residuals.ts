import { r, rString } from '../base';

/** R text that plots what `KivoModel` leaves unexplained. */
export const residualPlot = (title: string) => r`
  plot(
    fitted(KivoModel),
    resid(KivoModel),
    xlab = "Fitted",
    ylab = "Residuals",
    main = ${rString(title)})`;
