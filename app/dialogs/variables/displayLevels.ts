import { defineDialog, dstVariableList, r, srcVariableList } from '../base';
import { factors } from './changedVariables';

export const displayLevels = defineDialog({
  id: 'displayLevels',
  title: 'Display Levels',
  name: 'Display',
  icon: 'ti-eye',
  splitProcessing: false,

  left: { content_var: srcVariableList({ action: 'move' }) },
  right: {
    target: dstVariableList({
      label: 'Factor variables to display levels for',
      filter: factors,
      required: true,
    }),
  },

  code: ({ target }, { dataset }) => r`
    ${dataset} %>%
      dplyr::select(${target}) %>%
      purrr::map(base::levels)
  `,

  help: {
    r: 'help(map,package=purrr)',
    body: `
**Description**

Shows the levels of factors in their order, also those that no row has.

**Usage**

    survey %>%
      dplyr::select(town, answer) %>%
      purrr::map(base::levels)

**Arguments**

- the variables, selected from the dataset
- \`levels\`: the function that is called for each of them

**Value**

A list with the levels of each variable; NULL stands for a variable that is no factor.

**Package**

dplyr, purrr

**Help**

For more, run \`help(map, package=purrr)\`.`,
  },
});
