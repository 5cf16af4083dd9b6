import { defineDialog, dstVariableList, input, labelVar, r, rString, srcVariableList } from '../base';
import { changedVariables, changeEach, factors, newOrOldVariables } from './changedVariables';

export const labelNAasMissing = defineDialog({
  id: 'labelNAasMissing',
  title: 'Specify a label for NAs',
  name: 'Label NAs',
  icon: 'ti-tag',
  splitProcessing: false,

  head: {
    label1: labelVar({
      label:
        'Enter a label for the "NA" level for factor variable(s). New label can be saved to existing variable(s) or new variables by specifying a prefix/suffix. New variables will be created with the prefix/suffix appended to existing names. ',
    }),
  },
  left: { content_var: srcVariableList({ action: 'move' }) },
  right: {
    target: dstVariableList({
      label: 'Factor variables to label NA values ',
      filter: factors,
      required: true,
    }),
    newLevels: input({
      label: 'Enter a label for the "NA" level',
      type: 'character',
      allow_spaces: true,
      required: true,
    }),
    ...newOrOldVariables('Create new or overwrite existing variables'),
  },

  makes: ({ target, ...names }) => changedVariables(target, names),

  code({ target, newLevels, ...names }, { dataset }) {
    const level = rString(newLevels);
    // A factor that misses nothing keeps its levels.
    const label = (factor: string) => r`
      ${factor} %>%
        forcats::fct_na_value_to_level(level = ${level}) %>%
        forcats::fct_drop(only = ${level})`;
    return r`
      ${changeEach(target, names, dataset, label)}
      KivoLoadRefresh(${rString(dataset)})
    `;
  },

  help: {
    r: 'help(fct_na_value_to_level, package =forcats)',
    body: `
**Description**

Gives the missing values of factors a level of their own, so that tables, charts and models count them like any other.

**Usage**

    survey$answer <- survey$answer %>%
      forcats::fct_na_value_to_level(level = "No answer") %>%
      forcats::fct_drop(only = "No answer")

**Arguments**

- \`f\`: the factor
- \`level\`: the name of the level for missing values; \`fct_drop\` takes it back where none are missing

**Package**

forcats, from version 1.0

**Help**

For more, run \`help(fct_na_value_to_level, package=forcats)\`.`,
  },
});
