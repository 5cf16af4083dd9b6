import { defineDialog, dstVariableList, input, labelVar, numeric, srcVariableList } from '../base';
import { caseOptions, chooseRows, criteria, printSubset } from './subset';

export const subsetOutput = defineDialog({
  id: 'subsetOutput',
  title: 'Subset Dataset',
  name: 'Subset, results in output',
  icon: 'ti-filter-search',
  description:
    'Shows a part of the dataset in the results: the rows for which the criteria are true, and the chosen variables.',
  splitProcessing: false,

  head: { label0: labelVar({ label: 'The results will be shown in the output window' }) },
  left: { content_var: srcVariableList({ action: 'copy' }) },
  right: {
    ...caseOptions(),
    subsetvars: dstVariableList({
      label: 'Select variables to include in subsetted dataset',
      filter: numeric,
      required: true,
    }),
    subsetexpression: input({
      label: `Enter subsetting criteria. ${criteria.join(', ')}`,
      type: 'character',
      allow_spaces: true,
    }),
  },

  typed: chooseRows,
  code: printSubset,
});
