import { defineDialog, dstVariable, input, numeric, srcVariableList } from '../base';
import { alternative, confidence } from './hypothesis';
import { pairedTTest, pairedTTestHelp } from './pairedTTest';

export const tTestPairedSamples = defineDialog({
  id: 'tTestPairedSamples',
  title: 't-test, Paired Samples',
  name: 't-test, paired samples',
  icon: 'ti-arrows-left-right',

  left: { content_var: srcVariableList({ action: 'move' }) },
  right: {
    tvarbox1: dstVariable({ label: 'First Numeric Variable (One)', filter: numeric, required: true }),
    tvarbox2: dstVariable({ label: 'Second Numeric Variable (One)', filter: numeric, required: true }),
    ...alternative('Alternative Hypothesis', {
      test1: 'Difference != 0',
      test2: 'Difference > 0',
      test3: 'Difference < 0',
    }),
    txtbox2: input({ label: 'Null hypothesis (mu)', type: 'numeric', allow_spaces: true, value: '0' }),
    txtbox1: confidence('Confidence level'),
  },

  code: ({ tvarbox1, tvarbox2, gpbox2, txtbox1, txtbox2 }, { dataset }) =>
    pairedTTest(dataset, [tvarbox1, tvarbox2], { alternative: gpbox2, mu: txtbox2, confidence: txtbox1 }),

  help: { ...pairedTTestHelp, title: 'Paired Sample t-test' },
});
