import { quoted, rCall, rString } from '../base';
import { showTable } from '../base/results';
import { oneSampleTTest } from './oneSampleTTest';

export const ttestOneSampleLegacy = oneSampleTTest({
  id: 'ttestOneSampleLegacy',
  name: 't-test, One Sample (Legacy)',
  icon: 'ti-square-number-1',
  test: (dataset, variables, how) =>
    showTable(
      rCall('KivoOneSmTTest', {
        varNamesOrVarGlobalIndices: `c(${quoted(variables)})`,
        ...how,
        datasetNameOrDatasetGlobalIndex: rString(dataset),
      }),
    ),
});
