/** The eight tests for special causes, each with the K that it counts to. */
import { checkbox, input, labelVar, rCall } from '../base';
import type { Named, ValuesOf } from '../base/define';

const tests = {
  1: ['one.point.k.stdv', 3, 'One point more than Kσ from center line (default 3)'],
  2: ['k.run.same.side', 9, 'K points in a row on the same side of the center line (default 9)'],
  3: ['k.run.increase.decrease', 6, 'K points in a row, all increasing or all decreasing (default 6)'],
  4: ['k.run.alternating', 14, 'K points in a row, alternating up and down (default 14)'],
  5: [
    'k.plusone.run.beyond.2dev',
    2,
    'K out of K+1 points more than 2σ from the center line same side (default 2 out of 2+1)',
  ],
  6: [
    'k.plusone.run.beyond.1dev',
    4,
    'K out of K+1 points more than 1σ from center line same side (default 4 out of 4+1)',
  ],
  7: ['k.run.within.1dev', 15, 'K points in a row within 1σ of center line either side (default 15)'],
  8: ['k.run.beyond.1dev', 8, 'K points in a row more than 1σ from center line either side (default 8)'],
} as const;

type Test = keyof typeof tests;
type TestControls = Record<`test${Test}Chk`, Named<boolean>> & Record<`test${Test}`, Named<string>>;

const controls = Object.fromEntries(
  Object.entries(tests).flatMap(([test, [, k, label]]) => [
    [`test${test}Chk`, checkbox({ label: `Perform test ${test}` })],
    [
      `test${test}`,
      input({ label, value: String(k), type: 'numeric', allow_spaces: true, required: true, width: 'w-25' }),
    ],
  ]),
) as unknown as TestControls;

export const specialCauses = {
  performTestLabel: labelVar({ label: 'Perform selected tests for special causes' }),
  markTestNumberChk: checkbox({
    label:
      'Mark Test Number on the chart (only the first test number will be marked if more than one tests found to be violated by a data point)',
    state: 'checked',
  }),
  printTestSummaryChk: checkbox({ label: 'Print summary from the tests for special causes' }),
  printTestDetailChk: checkbox({ label: 'Print details from the tests for special causes' }),
  ...controls,
};

/** R text that says which tests the charts after it perform; the usual K go without saying. */
export function chooseTests(chosen: ValuesOf<TestControls>, digits: string) {
  const all = Object.keys(tests).map(Number) as Test[];
  const on = all.filter((test) => chosen[`test${test}Chk`]);
  return rCall('KivoSetSixSigmaTestOptions', {
    ...Object.fromEntries(on.map((test) => [`test${test}`, true])),
    ...Object.fromEntries(
      on
        .filter((test) => Number(chosen[`test${test}`]) !== tests[test][1])
        .map((test) => [tests[test][0], chosen[`test${test}`]]),
    ),
    digits,
  });
}
