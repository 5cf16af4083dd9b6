import { expect, test } from 'vitest';
import { passesFilter } from './typeFilter';

const variables = {
  height: ['double', 'numeric', 'scale'],
  children: ['integer', 'integer', 'scale'],
  sex: ['integer', 'factor', 'nominal'],
  grade: ['integer', 'ordered', 'ordinal'],
  name: ['character', 'character', 'string'],
  born: ['double', 'Date', 'date'],
  seen: ['double', 'POSIXct', 'date'],
  left: ['integer', 'Date', 'date'],
  rose: ['double', 'hms', 'date'],
  married: ['logical', 'logical', 'logical'],
  people: ['dataset', 'dataset', 'dataset'],
};

test.each([
  ['Numeric|Scale', 'height children'],
  ['Numeric', ''],
  ['Nominal', 'sex'],
  ['Numeric|Ordinal|Nominal', 'sex grade'],
  ['String', 'name'],
  ['Date', 'born seen left rose'],
  ['Logical', 'married'],
  ['Dataset', 'people'],
  [
    'String|Numeric|Date|Logical|Ordinal|Nominal|Scale',
    'height children sex grade name born seen left rose married',
  ],
  ['', Object.keys(variables).join(' ')],
])('"%s" lets in: %s', (filter, names) => {
  const passing = Object.entries(variables).filter(([name, [type = '', kind = '', measure = '']]) =>
    passesFilter(filter, { name, type, class: kind, measure }),
  );
  expect(passing.map(([name]) => name).join(' ')).toBe(names);
});
