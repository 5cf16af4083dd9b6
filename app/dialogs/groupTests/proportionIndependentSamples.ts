import { defineDialog, dstVariable, makesGroups, rCall, rString, srcVariableList } from '../base';
import { continuityCorrection, hypotheses, proportionHelp } from './proportion';

export const proportionIndependentSamples = defineDialog({
  id: 'proportionIndependentSamples',
  title: 'Two Sample Proportion Test',
  name: '2 samples',
  icon: 'ti-circle-number-2',

  left: { content_var: srcVariableList({ action: 'move' }) },
  right: {
    tvarbox1: dstVariable({ label: 'GroupBy, specify a factor variable', ...makesGroups, required: true }),
    response: dstVariable({
      label: 'Response variable, factor variable with 2 levels only',
      ...makesGroups,
      required: true,
    }),
    ...hypotheses,
    chkbox1: continuityCorrection,
  },

  code: ({ tvarbox1, response, gpbox2, txtbox1, chkbox1 }, { dataset }) =>
    rCall('KivoTestShare', `~ ${tvarbox1} + ${response}`, dataset, 'stats::prop.test', {
      alternative: rString(gpbox2),
      'conf.level': txtbox1,
      correct: chkbox1,
    }),

  help: proportionHelp,
});
