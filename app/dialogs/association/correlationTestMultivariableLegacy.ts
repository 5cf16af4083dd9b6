import { quoted, r, rCall } from '../base';
import { showTable } from '../base/results';
import { correlationTest } from './correlationTest';

export const correlationTestMultivariableLegacy = correlationTest({
  id: 'correlationTestMultivariableLegacy',
  name: 'Pearson (Legacy)',
  icon: 'ti-history',
  write(dataset, variables, { matrix, charts }) {
    const data = { data: dataset, vars: `c(${quoted(variables)})` };
    return r`
      ${showTable(rCall('KivoCorrelationMatrix', { ...data, ...matrix }))}
      ${charts ? rCall('KivoPlotCorrelationMatrix', { ...data, ...charts }) : ''}
    `;
  },
});
