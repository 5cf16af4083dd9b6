/** What the two dialogs between dates and texts have in common. */
import { comboBox, labelVar, type Made, optionsVar, quoted, r, radioButton, rString } from '../base';
import { affix, affixed } from './affix';

export const convertedNames = () => ({
  label1: labelVar({ label: 'Select a suffix or prefix for converted variables', h: 5 }),
  suffix: radioButton({ no: 'rdgrp1', label: 'Suffix', value: 'suffix', state: 'checked' }),
  prefix: radioButton({ no: 'rdgrp1', label: 'Prefix', value: 'prefix' }),
  prefixOrSuffix: affix('either', 'Enter a prefix or suffix'),
});

export const timeZone = () => ({
  timeZoneOptions: optionsVar({
    name: 'Advanced',
    content: {
      TimeZone: comboBox({
        label: 'Select a time zone (default -nothing  selected is the local time zone of the PC)',
        fill: 'OlsonNames()',
      }),
    },
  }),
});

interface Conversion {
  Destination: string[];
  DateFormat: string;
  TimeZone: string;
  rdgrp1: string;
  prefixOrSuffix: string;
}

export const convertedVariables = ({ Destination, rdgrp1, prefixOrSuffix }: Conversion): Made => ({
  variables: affixed(Destination, rdgrp1, prefixOrSuffix),
});

export const convertDates = (
  convert: 'Kivostrftime' | 'Kivostrptime',
  { Destination, DateFormat, TimeZone, rdgrp1, prefixOrSuffix }: Conversion,
  dataset: string,
  further = '',
) => r`
  ${convert}(
    varNames = c(${quoted(Destination)}), dateFormat = ${rString(DateFormat)}, timezone = ${rString(TimeZone)},
    prefixOrSuffix = ${rString(rdgrp1)}, prefixOrSuffixValue = ${rString(prefixOrSuffix)}, data = ${rString(dataset)}${further})
  KivoLoadRefresh(${rString(dataset)})
`;
