import { checkbox, rCall } from '../base';
import { showTable } from '../base/results';

export const boxMDetails = checkbox({
  label: "Display details associated with Box's M test (Note: Results of Box's M test are always shown)",
});

/** R text that tests whether several variables vary alike in each group. */
export const boxM = (variables: string, groups: string, details: boolean) =>
  showTable(rCall('KivoBoxM', variables, groups, { details: details || '' }));
