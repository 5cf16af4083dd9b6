import { defineDialog, dstVariable, rCall, rString, srcVariableList } from '../base';
import { continuityCorrection, hypotheses, nullProportion, proportionHelp, twoValued } from './proportion';

export const proportionTestSingleSample = defineDialog({
  id: 'proportionTestSingleSample',
  title: 'Single Sample Proportion Test',
  name: 'Single sample',
  icon: 'ti-circle-number-1',

  left: { content_var: srcVariableList({ action: 'move' }) },
  right: {
    tvarbox1: dstVariable({
      label: 'Numeric or factor with 2 levels/values only',
      filter: twoValued,
      required: true,
    }),
    ...hypotheses,
    txtbox2: nullProportion,
    chkbox1: continuityCorrection,
  },

  code: ({ tvarbox1, gpbox2, txtbox1, txtbox2, chkbox1 }, { dataset }) =>
    rCall('KivoTestShare', `~ ${tvarbox1}`, dataset, 'stats::prop.test', {
      alternative: rString(gpbox2),
      p: txtbox2,
      'conf.level': txtbox1,
      correct: chkbox1,
    }),

  help: proportionHelp,
});
