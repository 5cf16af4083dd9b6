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
