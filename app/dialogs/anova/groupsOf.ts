import type { ColumnProperties } from '../../shared/backend';

/** R text of a variable that makes groups. Numbers that name groups would count as amounts in a model. */
export const groupsOf = (variable: string, columns: ColumnProperties[]) =>
  columns.some(({ Name, Measure }) => Name[0] === variable && Measure[0] === 'scale')
    ? `factor(${variable})`
    : variable;
