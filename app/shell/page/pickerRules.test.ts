import { expect, test } from 'vitest';
import { arrange, firstType, folderEnd, objection, retyped, savedName, waysTo } from './pickerRules';

const csv = { name: 'CSV', extensions: ['csv'] };
const zipped = { name: 'Zipped', extensions: ['csv.gz'] };
const excel = { name: 'Excel', extensions: ['xlsx', 'xls'] };
const all = { name: 'All', extensions: ['*'] };
const filters = [csv, zipped, excel];

const entry = (name: string, size = 1, changed = 1) => ({ name, size, changed, folder: false });
const entries = [
  entry('b10.csv', 5, 9),
  entry('B2.CSV', 7, 3),
  entry('b1.csv.gz', 6, 4),
  entry('.hidden.csv'),
  { ...entry('archive'), folder: true },
];

test.each([
  ['', csv, { by: 'name', falling: false }, ['archive', 'B2.CSV', 'b10.csv']],
  ['', zipped, { by: 'name', falling: false }, ['archive', 'b1.csv.gz']],
  ['', all, { by: 'size', falling: true }, ['archive', 'B2.CSV', 'b1.csv.gz', 'b10.csv']],
  ['', undefined, { by: 'changed', falling: false }, ['archive', 'B2.CSV', 'b1.csv.gz', 'b10.csv']],
  ['b1', all, { by: 'name', falling: false }, ['b1.csv.gz', 'b10.csv']],
  ['.h', csv, { by: 'name', falling: false }, ['.hidden.csv']],
] as const)('typing %j shows what the type lets through, in order', (typed, filter, order, names) => {
  expect(arrange(entries, typed, filter as typeof csv, order).map(({ name }) => name)).toEqual(names);
});

test.each([
  ['sales.csv.gz', zipped],
  ['sales.XLS', excel],
  ['sales', csv],
  [undefined, csv],
])('a picker that offers the name %s begins with the type %o', (name, type) => {
  expect(firstType([...filters, all], name)).toBe(type);
});

test.each([
  ['sales', csv, 'sales.csv'],
  ['sales', zipped, 'sales.csv.gz'],
  ['sales.v2', excel, 'sales.v2.xlsx'],
  ['sales.XLS', csv, 'sales.XLS'],
  ['sales', all, 'sales'],
  ['sales', undefined, 'sales'],
])('%s is saved with the type %o as %s', (name, chosen, saved) => {
  expect(savedName(name, filters, chosen)).toBe(saved);
});

test.each([
  ['sales.csv', excel, 'sales.xlsx'],
  ['sales.csv.gz', csv, 'sales.csv'],
  ['sales.xls', excel, 'sales.xls'],
  ['sales', excel, 'sales'],
])('%s becomes, with the type %o, %s', (name, chosen, renamed) => {
  expect(retyped(name, filters, chosen)).toBe(renamed);
});

test.each([
  ['/', ['/']],
  ['/home/ann', ['/', '/home', '/home/ann']],
  ['C:\\Users\\Ann', ['C:\\', 'C:\\Users', 'C:\\Users\\Ann']],
  ['\\\\server\\share\\data', ['\\\\server\\share\\', '\\\\server\\share\\data']],
])('the way to %s', (path, ways) => expect(waysTo(path).map((way) => way.path)).toEqual(ways));

test('a back-slash parts folders on Windows only', () => {
  expect([folderEnd('a\\b', true), folderEnd('a\\b', false), folderEnd('a/b\\c', true)]).toEqual([2, 0, 4]);
});

test.each([
  ['open', 'file', undefined],
  ['open', 'free', 'There is no file "x" here.'],
  ['save', 'free', undefined],
  ['save', 'nowhere', 'The folder of "x" does not exist.'],
  ['folder', 'file', 'There is no folder "x" here.'],
] as const)('a picker that is to %s something takes what is %s, or says why not', (kind, found, problem) => {
  expect(objection(kind, { kind: found, path: '/x' }, 'x')).toBe(problem);
});

test.each([
  ['C:\\sales.2027.csv', true],
  ['C:\\all: new.csv', false],
  ['C:\\why?.csv', false],
  ['C:\\report.', false],
  ['C:\\con.csv', false],
  ['/why?.csv', true],
])('whether %s may be saved: %s', (path, may) => {
  expect(objection('save', { kind: 'free', path }, 'x') === undefined).toBe(may);
});
