import { rCall, rString } from '../base';
import { showTable } from '../base/results';

/** R text that tells the dataset's size. */
export const datasetOverview = (dataset: string) =>
  showTable(
    rCall('data.frame', {
      Dataset: rString(dataset),
      Variables: `ncol(${dataset})`,
      Observations: `nrow(${dataset})`,
    }),
    'Dataset Overview',
  );
