import { comboBox, defineDialog, dstVariableList, srcVariableList } from '../base';
import { convertDates, convertedNames, convertedVariables, timeZone } from './dateConversion';
import { exampleDate, readFormats } from './dateFormats';

export const convertStringToDate = defineDialog({
  id: 'convertStringToDate',
  title: 'Convert Character Variables To Date',
  name: 'Character to Date',
  icon: 'ti-calendar',
  splitProcessing: false,

  head: convertedNames(),
  left: { content_var: srcVariableList({ action: 'move' }) },
  right: {
    Destination: dstVariableList({
      label: 'Select character variables to convert to date',
      filter: 'String|Numeric|Date|Ordinal|Nominal|Scale',
      required: true,
    }),
    DateFormat: comboBox({
      label: 'Select the format of the character string',
      options: readFormats,
      example: exampleDate,
      required: true,
    }),
  },
  bottom: timeZone(),

  makes: convertedVariables,

  code: (values, { dataset }) => convertDates('Kivostrptime', values, dataset, ', plainDays = TRUE'),

  help: {
    title: 'Convert Character To Date',
    r: 'help(strptime, package="base")',
    body: `
**Description**

Reads texts as dates, into new variables, so that they can be sorted, computed with and drawn along an axis.

**Usage**

    Kivostrptime(
      varNames = c("born"), dateFormat = "%d/%m/%Y", timezone = "",
      prefixOrSuffix = "suffix", prefixOrSuffixValue = "date", data = "people", plainDays = TRUE)

**Arguments**

- \`varNames\`: the variables
- \`dateFormat\`: how the texts are written: %d is the day, %m the month, %b its short name, %Y the year, %y its last two
  digits, %H:%M:%S the time, %I the hour up to 12 and %p AM or PM
- \`timezone\`: where the times hold; without one, they stay as they are written
- \`prefixOrSuffix\`, \`prefixOrSuffixValue\`: what is added to the names, and on which side
- \`data\`: the name of the dataset
- \`plainDays\`: whether dates go without a time where no text has one; a difference is then in days

**Value**

Dates, with a time (POSIXct) where the format has one. A text in another format becomes a missing value, and a warning
names it.

**Package**

Kivora; for several variables what \`strptime\` of R does for one

**Help**

For all signs of a format, run \`help(strptime, package=base)\`.`,
  },
});
