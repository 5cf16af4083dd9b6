import type { ColumnProperties } from '../../shared/backend';
import { columnOf } from '../../window/datasets/columns';

/** R text of a variable that makes groups. Numbers that name groups would count as amounts in a model. */
export const groupsOf = (variable: string, columns: ColumnProperties[]) =>
  columnOf(columns, variable)?.Measure[0] === 'scale' ? `factor(${variable})` : variable;
