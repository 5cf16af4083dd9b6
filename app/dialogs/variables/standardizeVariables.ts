import {
  CannotRun,
  checkbox,
  defineDialog,
  dstVariableList,
  labelVar,
  numeric,
  quoted,
  r,
  rString,
  srcVariableList,
} from '../base';
import { affixed } from './affix';
import { suffixOrPrefix } from './suffixOrPrefix';

export const standardizeVariables = defineDialog({
  id: 'standardizeVariables',
  title: 'Standardize Variable(s)',
  name: 'Standardize',
  icon: 'ti-ruler-2',
  splitProcessing: false,

  head: {
    label1: labelVar({
      label: 'Standardized values will be saved to new variables with the prefix/suffix specified.',
    }),
  },
  left: { content_var: srcVariableList({ action: 'move' }) },
  right: {
    dest: dstVariableList({
      label: 'Select the variable(s) to standardize',
      filter: numeric,
      required: true,
    }),
    label2: labelVar({ label: 'Select a prefix or suffix', h: 5 }),
    ...suffixOrPrefix('Enter a prefix/suffix'),
    label3: labelVar({ label: 'Center and/or scale', h: 5 }),
    Center: checkbox({ label: 'Center' }),
    Scale: checkbox({ label: 'Scale' }),
  },

  makes: ({ dest, rdgrp1, txt1 }) => ({ variables: affixed(dest, rdgrp1, txt1) }),

  code({ dest, rdgrp1, txt1, Center, Scale }, { dataset }) {
    if (!Center && !Scale)
      throw new CannotRun('Standardize', 'Tick Center, Scale or both. For z scores, tick both.');
    return r`
      KivoStandardizeVars(
        vars = c(${quoted(dest)}), center = ${Center}, scale = ${Scale},
        stingToPrefixOrSuffix = ${rString(txt1)}, prefixOrSuffix = ${rString(rdgrp1)}, datasetname = ${rString(dataset)})
      KivoLoadRefresh(${rString(dataset)})
    `;
  },

  help: {
    body: `
**Description**

Brings variables to one scale, so that they can be compared: centered and scaled they are z scores, with the mean 0 and
the standard deviation 1. The results are new variables.

**Usage**

    KivoStandardizeVars(
      vars = c("height", "weight"), center = TRUE, scale = TRUE,
      stingToPrefixOrSuffix = "z", prefixOrSuffix = "Suffix", datasetname = "people")

**Arguments**

- \`vars\`: the variables
- \`center\`: TRUE takes the mean away from each value
- \`scale\`: TRUE divides by the standard deviation or, for values that are not centered, by the root mean square
- \`stingToPrefixOrSuffix\`, \`prefixOrSuffix\`: what is added to the names, and on which side
- \`datasetname\`: the name of the dataset

**Package**

Kivora`,
  },
});
