import { expect, test } from 'vitest';
import { transform, type Value, wrap } from './values';

const list = ['mpg', 'cyl'];

test.each<[Value, string, string | undefined]>([
  [list, 'NoPrefix|UseComma', 'mpg,cyl'],
  [list, 'NoPrefix|UseComma|Enclosed', "'mpg','cyl'"],
  [list, 'Prefix|UseComma', 'cars$mpg,cars$cyl'],
  [list, 'CustomFormat', 'mpg = cars$mpg,cyl = cars$cyl'],
  [list, 'NoPrefix|UsePlus', 'mpg+cyl'],
  [[], 'Prefix|Enclosed', ''],
  ['car, foreign', 'CreateArray|RemoveSpaces', "c('car','foreign')"],
  ['car, foreign', 'CreateArray', "c('car',' foreign')"],
  ['', 'CreateArray', "c('')"],
  ["it's", 'Enclosed', "'it\\'s'"],
  ['x > "a"', 'TextAsIs', 'x > "a"'],
  [true, 'Boolean', 'TRUE'],
  [{ index: 0, group: 'g', r: '' }, '', undefined],
])('%j under "%s" is written as %s', (value, rule, text) =>
  expect(transform(value, rule, 'cars')).toBe(text),
);

test('a text is wrapped word for word, and only when there is one', () => {
  expect(wrap('a$&b', '%>% filter(%val%) %val%')).toBe('%>% filter(a$&b) %val%');
  expect(wrap('', '%>% filter(%val%)')).toBe('');
});
