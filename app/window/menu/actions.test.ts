import { expect, test } from 'vitest';
import { readAction, runAction } from './actions';

test.each<[text: string, name: string, given: unknown[]]>([
  ['saveDataset()', 'saveDataset', []],
  ['  openFileDialog ( ) ; ', 'openFileDialog', []],
  [`show('sort')`, 'show', ['sort']],
  [`show("a, b) c", true, -3.5, null)`, 'show', ['a, b) c', true, -3.5, null]],
  [`show('it\\'s', "back\\\\slash")`, 'show', [`it's`, 'back\\slash']],
])('%s', (text, name, given) => {
  expect(readAction(text)).toEqual({ name, given });
});

test.each([
  '',
  'saveDataset',
  'saveDataset(); closeDataset()',
  'show(document.cookie)',
  `show('a' + 'b')`,
  `show('a' 'b')`,
  `show('open)`,
  'window.close()',
  `show(\`a\`)`,
  `alert(1)//()`,
  'constructor()',
  '__proto__()',
  'fetch("http://example.org")',
])('%s is no call of an offered function', (text) => {
  let called = false;
  const show = () => {
    called = true;
  };
  expect(() => runAction(text, { show, saveDataset: show, closeDataset: show })).toThrow(/names nothing/);
  expect(called).toBe(false);
});
