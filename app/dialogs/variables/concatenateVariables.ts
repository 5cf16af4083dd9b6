import {
  anyVariable,
  defineDialog,
  dstVariableList,
  input,
  newVariable,
  r,
  rString,
  srcVariableList,
} from '../base';

export const concatenateVariables = defineDialog({
  id: 'concatenateVariables',
  title: 'Concatenate Variables',
  name: 'Concatenate',
  icon: 'ti-link',
  splitProcessing: false,

  left: { content_var: srcVariableList({ action: 'move' }) },
  right: {
    newvar: newVariable('Enter new/existing variable for concatenated results'),
    concatenate: dstVariableList({
      label: 'Select the variables to concatenate',
      filter: anyVariable,
      required: true,
    }),
    repString: input({
      label: 'Enter an optional separator for the concatenated variables',
      allow_spaces: true,
    }),
  },

  code: ({ newvar, concatenate, repString }, { dataset }) => r`
    ${dataset}$${newvar} <- with(${dataset}, KivoPaste5(${concatenate}, sep = ${rString(repString)}, na.rm = TRUE))
    KivoLoadRefresh(${rString(dataset)})
  `,

  help: {
    r: 'help(paste, package=base)',
    body: `
**Description**

Joins the values of several variables to one text in each row, in the order of the list.

**Usage**

    people$name <- with(people, KivoPaste5(first, last, sep = " ", na.rm = TRUE))

**Arguments**

- the variables to join
- \`sep\`: what stands between the values, such as a blank or a comma
- \`na.rm\`: TRUE leaves missing values out; a row that has no value at all stays missing

**Package**

Kivora; it adds \`na.rm\` to \`paste\` of R

**Help**

For more, run \`help(paste, package=base)\`.`,
  },
});
