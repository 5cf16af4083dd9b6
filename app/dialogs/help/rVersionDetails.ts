import { defineDialog, labelVar } from '../base';

export const rVersionDetails = defineDialog({
  id: 'rVersionDetails',
  title: 'R Version Details',
  name: 'R Version',
  icon: 'ti-letter-r',
  datasetRequired: false,

  page: {
    label1: labelVar({
      label: 'Click the execute button (top right of this dialog) to see R version details in the output',
      h: 9,
    }),
  },

  code: () => 'R.version',

  help: {
    body: `
**Description**

Shows the version of R that the results come from, and the system that it was made for.

**Usage**

    R.version`,
  },
});
