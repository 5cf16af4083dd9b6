import { defineDialog, input, labelVar, rString } from '../base';

export const rFunctionHelp = defineDialog({
  id: 'rFunctionHelp',
  title: 'R Function Help',
  name: 'R Function Help',
  icon: 'ti-math-function',
  datasetRequired: false,

  page: {
    rfuncName: input({ label: 'Function name', required: true, allow_spaces: true }),
    example: labelVar({ label: 'Example: t.test' }),
  },

  code: ({ rfuncName }) => `help(${rString(rfuncName.trim(), "'")})`,
});
