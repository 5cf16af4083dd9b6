import {
  defineDialog,
  dstVariableList,
  input,
  labelVar,
  quoted,
  r,
  radioButton,
  rString,
  srcVariableList,
  typedTexts,
  when,
} from '../base';
import { changedVariables, changeEach, factors, newOrOldVariables } from './changedVariables';

export const dropUnusedLevels = defineDialog({
  id: 'dropUnusedLevels',
  title: 'Drop Unused Levels',
  name: 'Drop Unused',
  icon: 'ti-eraser',
  splitProcessing: false,

  head: {
    label1: labelVar({
      label:
        'Enter the factor variables to drop levels for.  You can specify unused levels to drop by entering them or select to drop all unused levels for the variable(s) selected.  If the dataset variable has a NA value(s) in the data, then that level is NOT dropped.',
    }),
  },
  left: { content_var: srcVariableList({ action: 'move' }) },
  right: {
    target: dstVariableList({
      label: 'Factor variables to drop levels for',
      filter: factors,
      required: true,
    }),
    label3: labelVar({ label: 'Method to use', h: 5 }),
    dropUnused: radioButton({
      no: 'method',
      label: 'Drop all unused levels ',
      value: 'TRUE',
      state: 'checked',
    }),
    levelsToDrop: radioButton({
      no: 'method',
      label: 'Specify levels to drop ',
      value: 'FALSE',
      required: true,
      dependant_objects: ['drop'],
    }),
    drop: input({
      label:
        "Enter levels to drop separated by comma, for e.g. level1,level2,level3 NOTE: Don't use spaces as separators between the levels",
      type: 'character',
      allow_spaces: true,
    }),
    ...newOrOldVariables('Save new levels to new variable(s) or overwrite existing variable(s)'),
  },

  makes: ({ target, ...names }) => changedVariables(target, names),

  code({ target, drop, ...names }, { dataset }) {
    const only = when(drop, `, only = c(${quoted(typedTexts(drop))})`);
    return r`
      ${changeEach(target, names, dataset, (factor) => `forcats::fct_drop(${factor}${only})`)}
      KivoLoadRefresh(${rString(dataset)})
    `;
  },

  help: {
    r: 'help(fct_drop, package =forcats)',
    body: `
**Description**

Drops levels that no row has, so that tables and charts no longer show them: all of them, or only those that you list.
Separate the levels by commas; only a level that holds a comma needs quotes.

**Usage**

    survey$answer <- forcats::fct_drop(survey$answer)
    survey$answer <- forcats::fct_drop(survey$answer, only = c("Unclear"))

**Arguments**

- \`f\`: the factor
- \`only\`: the levels to drop, where not all unused ones shall go; a level that is in use always stays

**Package**

forcats

**Help**

For more, run \`help(fct_drop, package=forcats)\`.`,
  },
});
