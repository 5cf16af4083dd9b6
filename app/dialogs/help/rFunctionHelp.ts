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

  code: ({ rfuncName }) => {
    // As code names a function of a package: dplyr::select().
    const [, home, name = ''] = /^(?:([\w.]+):::?)?(.*?)(?:\(\))?$/.exec(rfuncName.trim()) ?? [];
    return `help(${rString(name, "'")}${home ? `, package = ${rString(home, "'")}` : ''})`;
  },
});
