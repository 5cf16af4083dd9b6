import { expect, test } from 'vitest';
import { quoted, r, when } from './rCode';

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
    '# A "title"\\n\ntest(\n  x)\nwith(cars, {\n  a\n  b\n})\nfit(c(x,y), TRUE, $cars, `odd name`)',
  );
  expect(code(false)).toContain('\\n\nwith(cars, {');
});

test('names between quotes are R texts', () => {
  expect(quoted(['a', "it's"])).toBe("'a','it\\'s'");
  expect(r`c(${quoted([])})`).toBe('c()');
});
