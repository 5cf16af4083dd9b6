import {
  checkbox,
  defineDialog,
  dstVariableList,
  labelVar,
  numeric,
  r,
  radioButton,
  rCall,
  rString,
  srcVariableList,
  ticked,
} from '../base';
import type { Help } from '../base/define';

export const severalNumbers = dstVariableList({
  label: 'Select one or more variables',
  filter: numeric,
  required: true,
});

interface Own {
  id: string;
  title: string;
  name: string;
  icon: string;
  /** The R function that tests one variable. */
  test: string;
  help: Help;
}

/** A dialog that tests the shape of each variable's distribution. */
export const shapeTest = ({ test, ...own }: Own) =>
  defineDialog({
    ...own,
    splitProcessing: false,

    left: { content_var: srcVariableList({ action: 'move' }) },
    right: {
      Target: severalNumbers,
      hypothesisType: labelVar({ label: 'Test hypothesis (H1)', h: 6 }),
      twosided: radioButton({ no: 'gpbox1', label: 'Two-sided', value: 'two.sided', state: 'checked' }),
      greater: radioButton({ no: 'gpbox1', label: 'Greater', value: 'greater' }),
      less: radioButton({ no: 'gpbox1', label: 'Less', value: 'less' }),
      label2: labelVar({ label: 'Other options', h: 6 }),
      showLengthNAs: checkbox({ label: 'Show length and NAs' }),
      verbose: checkbox({ label: 'Verbose alternative hypothesis' }),
    },

    code: ({ Target, gpbox1, showLengthNAs, verbose }, { dataset }) => r`
      ${dataset} %>%
        dplyr::select(${Target}) %>%
        ${rCall('KivoTestEach', test, { alternative: rString(gpbox1), ...ticked({ describe: verbose, counts: showLengthNAs }) })} %>%
        KivoFormat(singleTableOutputHeader = ${rString(`${own.title} - Test hypothesis (H1): ${gpbox1}`)})
    `,
  });

/** `greater` says what it means that the shape is greater than a normal distribution's. */
export const shapeTestHelp = (description: string, test: string, greater: string) => `
**Description**

${description.trim()}

**Usage**

    ${test}(people$height, alternative = "two.sided")

**Arguments**

- \`x\`: a numeric vector; missing values are left out
- \`alternative\`: "two.sided"; "greater" when only ${greater} matter, or "less" when only the opposite does

**Value**

The estimate; the z value, which follows the standard normal distribution when there is nothing to find; and the p-value. A
small p-value speaks against a normal distribution.

**Package**

Kivora`;
