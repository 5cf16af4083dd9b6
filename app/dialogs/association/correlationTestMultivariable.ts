import { r, rCall } from '../base';
import { steps } from '../base/results';
import { correlationTest } from './correlationTest';

export const correlationTestMultivariable = correlationTest({
  id: 'correlationTestMultivariable',
  name: 'Pearson, Spearman',
  icon: 'ti-link',
  write(dataset, variables, { matrix, charts }) {
    const selected = `${dataset} %>%\n  dplyr::select(${variables.join(', ')}) %>%`;
    const tables = r`
      ${selected}
        ${rCall('KivoCorrelationMatrix', matrix)} %>%
        KivoFormat()`;
    const pictures = charts && [
      r`
        ${selected}
          ${rCall('KivoPlotCorrelationMatrix', charts)}`,
    ];
    return steps({ '': [tables], 'The same as pictures': pictures ?? [] });
  },
});
