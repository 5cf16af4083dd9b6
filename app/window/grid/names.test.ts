import { expect, test } from 'vitest';
import { idStem } from './names';

test('datasets whose names differ only in left-out characters get ids of their own', () => {
  const taken = new Set<string>();
  const stems = ['my.data[1]', 'a.b', 'ab', 'ab_2'].map((name) => {
    const stem = idStem(name, (stem) => taken.has(stem));
    taken.add(stem);
    return stem;
  });
  expect(stems).toEqual(['mydata1', 'ab', 'ab_2', 'ab_2_2']);
});
