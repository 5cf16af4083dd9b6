import { expect, test } from 'vitest';
import { quoted, r, rCall, typedTexts, when } from './rCode';

test('R code stands as it is written, without the indentation around it', () => {
  const code = (levene: boolean) => r`
    # A "title"\n
    ${when(
      levene,
      r`
      test(
        x)
    `,
    )}
    with(cars, {
      ${'a\nb'}
    })
    fit(c(${['x', 'y']}), ${levene}, $${'cars'}, \`odd name\`)
  `;
  expect(code(true)).toBe(
    '# A "title"\\n\ntest(\n  x)\nwith(cars, {\n  a\n  b\n})\nfit(c(x, y), TRUE, $cars, `odd name`)',
  );
  expect(code(false)).toContain('\\n\nwith(cars, {');
});

test('a line at the margin stays whole beside indented ones', () => {
  expect(r`
first <- c(
  ${'a'})
second <- 2`).toBe('first <- c(\n  a)\nsecond <- 2');
});

test('a call leaves out empty arguments, and gives each a line when they are many', () => {
  const inner = rCall('aes', '', { x: 'mpg', y: '', fill: 'factor(gear)' });
  expect(rCall('ggplot', 'cars', inner)).toBe('ggplot(cars, aes(x = mpg, fill = factor(gear)))');
  const long = rCall('f', { text: 'x'.repeat(90), trim: false });
  expect(rCall('g', long)).toBe(`g(\n  f(\n    text = ${'x'.repeat(90)},\n    trim = FALSE))`);
});

test('names between quotes are R texts', () => {
  expect(quoted(['a', 'the "b"'])).toBe('"a", "the \\"b\\""');
  expect(r`c(${quoted([])})`).toBe('c()');
});

test.each([
  ['good,so so , bad', ['good', 'so so', 'bad']],
  [`"Ulm, Bonn", 'x', 2nd "best"`, ['Ulm, Bonn', 'x', '2nd "best"']],
  ["it's, ,that's", ["it's", "that's"]],
  ["'s-Hertogenbosch, 't Zand", ["'s-Hertogenbosch", "'t Zand"]],
  ['"a" b, c', ['"a" b', 'c']],
  ['', []],
])('the typed list %j holds %j', (list, texts) => expect(typedTexts(list)).toEqual(texts));
