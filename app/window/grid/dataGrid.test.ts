// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { RowModel } from '../datasets/rowModel';
import { dataColumns } from './dataGrid';

test('variables keep the width that the person gave them, also under a new name and in another place', () => {
  const columnsOf = (...names: string[]) =>
    names.map((name) => ({ Name: [name], Type: ['double'], ColClass: ['numeric'], Measure: ['scale'] }));
  const rows = new RowModel();
  const before = dataColumns(columnsOf('id', 'age', 'sex'), rows);
  for (const [place, width] of [60, 300, 90].entries()) Object.assign(before[place + 1] ?? {}, { width });
  const widths = (...names: string[]) =>
    dataColumns(columnsOf(...names), rows, before).map(({ width }) => width);
  expect(widths('id', 'years', 'sex')).toEqual([50, 60, 300, 90]);
  expect(widths('sex', 'id')).toEqual([50, 90, 60]);
});
