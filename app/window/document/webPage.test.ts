import { expect, test } from 'vitest';
import { writeWebPage } from './webPage';

test('titles, code and printed texts are no markup in a web page', () => {
  const rows = [{ code: '```{r}\n"<i>"\n```', results: [{ text: '<i>' }] }];
  expect(writeWebPage([{ title: '<i>', rows }], '')).not.toContain('<i>');
});

test('where nothing can be folded, the code comes after all results, and wide tables fit the paper', () => {
  const chunk = (code: string) => `\`\`\`{r}\n${code}\n\`\`\``;
  const table =
    '<table style="font-size: 12px"><tr><td>figures</td><td style="color: red">1</td></tr></table>';
  const groups = [
    { title: 'Grid edit', rows: [{ code: chunk('edit()'), results: [] }] },
    { title: 'Sort', dialog: {}, rows: [{ code: chunk('sort()'), results: [] }] },
    { title: 'A', rows: [{ code: chunk('first()'), results: [{ markup: table, width: 1372 }] }] },
    { title: 'B', rows: [{ code: chunk('second()'), results: [{ text: 'last' }] }] },
  ];
  const page = writeWebPage(groups, '');
  expect(page).toMatch(/figures[\s\S]*last[\s\S]*edit\(\)[\s\S]*sort\(\)[\s\S]*first\(\)[\s\S]*second\(\)/);
  expect(page).toContain(
    '<td style="font-size: 6.0px">figures</td><td style="font-size: 6.0px; color: red">',
  );
});
