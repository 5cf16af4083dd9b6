import { expect, test } from 'vitest';
import { firstFree } from './names';

test('a new name fills the first gap', () => {
  expect(firstFree('Dataset', [])).toBe('Dataset1');
  expect(firstFree('Dataset', ['Dataset1', 'Dataset3'])).toBe('Dataset2');
});
