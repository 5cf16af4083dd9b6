import { quoted, rCall, rString } from '../base';
import { showTable } from '../base/results';
import { twoGroupTTest } from './twoGroupTTest';

export const ttestIndependentSamplesLegacy = twoGroupTTest({
  id: 'ttestIndependentSamplesLegacy',
  name: 't-test, Independent Samples (Legacy)',
  icon: 'ti-square-number-2',
  test: (dataset, variables, group, how) =>
    showTable(
      rCall('KivoIndSmTTest', {
        varNamesOrVarGlobalIndices: `c(${quoted(variables)})`,
        group: rString(group),
        ...how,
        datasetNameOrDatasetGlobalIndex: rString(dataset),
      }),
    ),
});
