import {
  checkbox,
  defineDialog,
  inputSpinner,
  labelVar,
  r,
  rCall,
  rString,
  srcVariableList,
  ticked,
} from '../base';
import { severalNumbers } from './shapeTest';

const yesOrNo = (ticked: boolean) => (ticked ? 'TRUE' : 'FALSE');

export const sampleMoment = defineDialog({
  id: 'sampleMoment',
  title: 'Sample Moment',
  name: 'Sample Moment',
  icon: 'ti-superscript',
  splitProcessing: false,

  left: { content_var: srcVariableList({ action: 'move' }) },
  right: {
    Target: severalNumbers,
    order: inputSpinner({ label: 'Order', min: 1, max: 999, step: 1, value: 1 }),
    label2: labelVar({ label: 'Specific test settings', h: 6 }),
    centralMoments: checkbox({ label: 'Compute central moments' }),
    absoluteMoments: checkbox({ label: 'Compute absolute moments' }),
    missingValues: checkbox({ label: 'Remove missing values' }),
    label3: labelVar({ label: 'Additional settings', h: 6 }),
    showLengthNAs: checkbox({ label: 'Show length and NAs' }),
  },

  code({ Target, order, centralMoments, absoluteMoments, missingValues, showLengthNAs }, { dataset }) {
    const note = [
      `Statistical Moment - Parameters: Order = ${order}`,
      `compute central moments = ${yesOrNo(centralMoments)}`,
      `compute absolute moments = ${yesOrNo(absoluteMoments)}`,
      `remove missing values = ${yesOrNo(missingValues)}`,
    ];
    const boxes = {
      central: centralMoments,
      absolute: absoluteMoments,
      'na.rm': missingValues,
      counts: showLengthNAs,
    };
    return r`
      ${dataset} %>%
        dplyr::select(${Target}) %>%
        ${rCall('KivoMoments', { order, ...ticked(boxes) })} %>%
        KivoFormat(
          singleTableOutputHeader = "Statistical Moment",
          perTableFooter = ${rString(note.join(', '))})
    `;
  },

  help: {
    r: 'help(KivoMoments, package = Kivora)',
    body: `
**Description**

A moment is the mean of a power of the values. The first one is the mean itself; the second central one is the variance, the
third and fourth tell of skewness and of heavy tails.

**Usage**

    people %>%
      dplyr::select(height, weight) %>%
      KivoMoments(order = 2, central = TRUE, absolute = FALSE, na.rm = TRUE)

**Arguments**

- \`order\`: the power
- \`central\`: whether the mean is taken away first
- \`absolute\`: whether signs are dropped first
- \`na.rm\`: whether missing values are left out; else a variable that lacks one has no moment

**Package**

Kivora`,
  },
});
