import { comboBox, defineDialog, dstVariableList, srcVariableList } from '../base';
import { convertDates, convertedNames, convertedVariables, timeZone } from './dateConversion';
import { exampleDate, writtenFormats } from './dateFormats';

export const convertDateToString = defineDialog({
  id: 'convertDateToString',
  title: 'Convert Date Variables To Character',
  name: 'Date to Character',
  icon: 'ti-abc',
  splitProcessing: false,

  head: convertedNames(),
  left: { content_var: srcVariableList({ action: 'move' }) },
  right: {
    Destination: dstVariableList({
      label: 'Select date variables to convert to character',
      filter: 'Numeric|Date',
      required: true,
    }),
    DateFormat: comboBox({
      label: 'Select the date format to convert to',
      options: writtenFormats,
      example: exampleDate,
      required: true,
    }),
  },
  bottom: timeZone(),

  makes: convertedVariables,

  code: (values, { dataset }) => convertDates('Kivostrftime', values, dataset),

  help: {
    title: 'Convert Date To character',
    r: 'help(strftime, package="base")',
    body: `
**Description**

Writes dates as texts, in new variables. Do this to show them in another way, or to group by a part of them.

**Usage**

    Kivostrftime(
      varNames = c("born"), dateFormat = "%d/%m/%Y", timezone = "",
      prefixOrSuffix = "suffix", prefixOrSuffixValue = "text", data = "people")

**Arguments**

- \`varNames\`: the variables
- \`dateFormat\`: %d is the day, %m the month, %b its short name, %Y the year, %y its last two digits, %H:%M:%S the time,
  %I the hour up to 12 and %p AM or PM
- \`timezone\`: shows times as they are in this time zone; without one they stay as the grid has them
- \`prefixOrSuffix\`, \`prefixOrSuffixValue\`: what is added to the names, and on which side
- \`data\`: the name of the dataset

**Package**

Kivora; for several variables what \`strftime\` of R does for one

**Help**

For all signs of a format, run \`help(strftime, package=base)\`.`,
  },
});
