import type { ColumnProperties } from '../../shared/backend';
import { r, rString, when } from '../base';

/** R code that gives a variable the values of an expression over the others. */
export const compute = (dataset: string, variable: string, expression: string) => r`
  require(dplyr)
  ${when(/\bstr_/.test(expression), 'require(stringr)')}
  # Only this column changes; everything else about the dataset stays.
  ${dataset}[${rString(variable)}] <- ${dataset} %>%
    transmute(${variable} = ${expression})
  KivoLoadRefresh(${rString(dataset)})
`;

/** A value for `ifelse`, which would make codes of a factor's levels. */
export const plainValue = (value: string, columns: ColumnProperties[]) =>
  columns.some(({ Name, ColClass }) => Name[0] === value.trim() && ColClass.includes('factor'))
    ? `as.character(${value.trim()})`
    : value;
