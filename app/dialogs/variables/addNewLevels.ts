import {
  defineDialog,
  dstVariableList,
  input,
  labelVar,
  quoted,
  r,
  rString,
  srcVariableList,
  typedTexts,
} from '../base';
import { changedVariables, changeEach, factors, newOrOldVariables } from './changedVariables';

export const addNewLevels = defineDialog({
  id: 'addNewLevels',
  title: 'Add New Levels',
  name: 'Add',
  icon: 'ti-plus',
  splitProcessing: false,

  head: {
    label1: labelVar({
      label:
        'Add new levels to one or more factor variable(s). Save results to existing variables or create new variables by specifying a prefix/suffix. New variables will be created with the prefix/suffix appended to existing names. ',
    }),
  },
  left: { content_var: srcVariableList({ action: 'move' }) },
  right: {
    target: dstVariableList({
      label: 'Factor variables to add new levels to',
      filter: factors,
      required: true,
    }),
    newLevels: input({
      label:
        'Enter new levels enclosed in quotes and separated by a comma for e.g. "level1","level2","level3"',
      type: 'character',
      allow_spaces: true,
      required: true,
    }),
    ...newOrOldVariables('Save new levels to new variable(s) or overwrite existing variable(s)'),
  },

  makes: ({ target, ...names }) => changedVariables(target, names),

  code({ target, newLevels, ...names }, { dataset }) {
    const levels = quoted(typedTexts(newLevels));
    return r`
      ${changeEach(target, names, dataset, (factor) => `forcats::fct_expand(${factor}, ${levels})`)}
      KivoLoadRefresh(${rString(dataset)})
    `;
  },

  help: {
    r: 'help(fct_expand, package="forcats")',
    body: `
**Description**

Adds levels to factors. No row has a new level yet: you can now choose it in the grid, or give it to missing values.
Separate the levels by commas; only a level that holds a comma needs quotes.

**Usage**

    survey$answer <- forcats::fct_expand(survey$answer, "No answer", "Unclear")

**Arguments**

- \`f\`: the factor
- \`...\`: the levels to add; those that are there already stay as they are

**Package**

forcats

**Help**

For more, run \`help(fct_expand, package=forcats)\`.`,
  },
});
