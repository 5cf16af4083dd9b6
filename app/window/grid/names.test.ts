import { expect, test } from 'vitest';
import { firstFree, idStem } from './names';

test('a new name fills the first gap', () => {
  expect(firstFree('Dataset', [])).toBe('Dataset1');
  expect(firstFree('Dataset', ['Dataset1', 'Dataset3'])).toBe('Dataset2');
});

test('datasets whose names differ only in left-out characters get ids of their own', () => {
  const taken = new Set<string>();
  const stems = ['my.data[1]', 'a.b', 'ab', 'ab_2'].map((name) => {
    const stem = idStem(name, (stem) => taken.has(stem));
    taken.add(stem);
    return stem;
  });
  expect(stems).toEqual(['mydata1', 'ab', 'ab_2', 'ab_2_2']);
});
