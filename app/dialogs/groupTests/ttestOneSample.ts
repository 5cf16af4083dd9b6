import { r, rCall } from '../base';
import { oneSampleTTest } from './oneSampleTTest';

export const ttestOneSample = oneSampleTTest({
  id: 'ttestOneSample',
  name: 't-test, One Sample',
  icon: 'ti-circle-number-1',
  test: (dataset, variables, how) => r`
    ${dataset} %>%
      dplyr::select(${variables}) %>%
      ${rCall('KivoOneSmTTest', how)} %>%
      KivoFormat()
  `,
});
