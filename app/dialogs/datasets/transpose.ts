import { r, rString } from '../base';

/** R code that makes a new dataset whose rows are the variables of another. */
export const transpose = (data: string, result: string) => r`
  ${result} <- as.data.frame(base::t(KivoOneKind(${data})))
  # The grid shows no names of rows
  ${result} <- cbind(variable = row.names(${result}), ${result})
  KivoLoadRefresh(${rString(result)})
`;
