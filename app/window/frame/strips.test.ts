import { expect, test } from 'vitest';
import { stepOf } from './strips';

test('a click moves by a third of the view, and the last one by exactly the rest', () => {
  const steps: number[] = [];
  for (let hidden = 700; hidden > 0; hidden -= steps.at(-1) as number) steps.push(stepOf(hidden, 600));
  expect(steps).toEqual([200, 500]);
});
