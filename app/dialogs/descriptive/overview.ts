import { rCall, rString, when } from '../base';
import { completeRows, showTable } from '../base/results';

/** R text that tells the dataset's size, and how many rows the groups hold if there are any. */
export const datasetOverview = (dataset: string, groups: string[] = []) =>
  showTable(
    rCall('data.frame', {
      Dataset: rString(dataset),
      Variables: `ncol(${dataset})`,
      Observations: `nrow(${dataset})`,
    }),
    'Dataset Overview',
    when(groups.length, `paste("Rows that belong to a group:", ${completeRows(dataset, groups)})`),
  );
