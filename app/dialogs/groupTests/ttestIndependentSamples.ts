import { r, rCall } from '../base';
import { twoGroupTTest } from './twoGroupTTest';

export const ttestIndependentSamples = twoGroupTTest({
  id: 'ttestIndependentSamples',
  name: 't-test, Independent Samples',
  icon: 'ti-circle-number-2',
  test: (dataset, variables, group, how) => r`
    ${dataset} %>%
      dplyr::group_by(${group}) %>%
      dplyr::select(${variables}, ${group}) %>%
      ${rCall('KivoIndSmTTest', how)} %>%
      KivoFormat()
  `,
});
