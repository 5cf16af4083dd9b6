import { anyVariable, defineDialog, dstVariableList, quoted, r, rString, srcVariableList } from '../base';

export const convertToFactor = defineDialog({
  id: 'convertToFactor',
  title: 'Convert To Factor(s)',
  name: 'To Factor',
  icon: 'ti-category',
  splitProcessing: false,

  left: { content_var: srcVariableList({ action: 'move' }) },
  right: {
    trg: dstVariableList({
      label: 'Variables to be converted to factor',
      filter: anyVariable,
      required: true,
    }),
  },

  code: ({ trg }, { dataset }) => r`
    KivoMakeMultiColumnFactor(c(${quoted(trg)}), ${rString(dataset)})
    KivoLoadRefresh(${rString(dataset)})
  `,

  help: {
    r: 'help(factor, package=base)',
    body: `
**Description**

Makes factors of variables: their values become levels, which analyses treat as groups. Do this with numbers that are
codes, such as 1 for yes and 2 for no.

**Usage**

    KivoMakeMultiColumnFactor(c("answer", "region"), "survey")

**Arguments**

- the names of the variables
- the name of the dataset

**Details**

Numbers and dates keep their order, texts are sorted. A variable that is a factor already stays as it is.

**Value**

The variables are changed in the dataset.

**Package**

Kivora

**Help**

For more on factors, run \`help(factor, package=base)\`.`,
  },
});
