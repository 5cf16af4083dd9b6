import { r, rCall } from '../base';
import { correlationTest } from './correlationTest';

export const correlationTestMultivariable = correlationTest({
  id: 'correlationTestMultivariable',
  name: 'Pearson, Spearman',
  write: (dataset, variables, { matrix, charts }) => r`
    ${dataset} %>%
      dplyr::select(${variables}) %>%
      ${rCall('KivoCorrelationMatrix', matrix)} %>%
      KivoFormat()
    ${
      charts
        ? r`
          ${dataset} %>%
            dplyr::select(${variables}) %>%
            ${rCall('KivoPlotCorrelationMatrix', charts)}
        `
        : ''
    }
  `,
});
