import { columnOf } from '../../window/datasets/columns';
import { defineDialog, dstVariableList, input, r, rString, srcVariableList } from '../base';
import { replaceMissing } from './missingValues';

export const replaceMissingValues = defineDialog({
  id: 'replaceMissingValues',
  title: 'Replace Missing Values (String/Factor Variables)',
  name: 'Character/Factor',
  icon: 'ti-abc',
  splitProcessing: false,

  left: { content_var: srcVariableList({ action: 'move' }) },
  right: {
    destination: dstVariableList({
      label: 'Destination Variables',
      filter: 'String|Date|Logical|Ordinal|Nominal',
      required: true,
    }),
    repString: input({
      label:
        "Enter string to replace NAs by. Note: Don't enclose the string by quotes. For factor variables, the specified value must be a level of the factor, see Variables>Add",
      allow_spaces: true,
      required: true,
    }),
  },

  // What can't be compared with the others can't stand among them.
  typed: ({ destination, repString }) =>
    destination.map((variable) => `${variable} == ${rString(repString)}`).join(' & '),

  code({ destination, repString }, { dataset, columns }) {
    const isLogical = (variable: string) => columnOf(columns, variable)?.ColClass[0] === 'logical';
    // A text would make a text of the whole variable.
    const value = (variable: string) =>
      isLogical(variable) && /^(TRUE|FALSE)$/.test(repString) ? repString : rString(repString);
    return r`
      ${replaceMissing(destination, dataset, (_, variable) => value(variable))}
      KivoLoadRefresh(${rString(dataset)})
    `;
  },

  help: {
    r: 'help(is.na,package=base)',
    body: `
**Description**

Replaces the missing values of texts, factors, dates and logical variables by one value. Type it without quotes, and a
date as 2024-12-31.

**Usage**

    people$town[is.na(people$town)] <- "unknown"

**Arguments**

- the variables
- the value; a factor takes only one of its levels, so add it before with Variables > Factor Levels > Add

**Value**

The variables are changed in the dataset.

**Package**

base

**Help**

For more, run \`help(is.na, package=base)\`.`,
  },
});
