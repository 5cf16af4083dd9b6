/** R code that gives the missing values of each variable the value of an expression. */
export const replaceMissing = (
  variables: string[],
  dataset: string,
  value: (column: string, variable: string) => string,
) =>
  variables
    .map((variable) => {
      const column = `${dataset}$${variable}`;
      return `${column}[is.na(${column})] <- ${value(column, variable)}`;
    })
    .join('\n');
