import { expect, test } from 'vitest';
import { writeWebPage } from './webPage';

test('titles, code and printed texts are no markup in a web page', () => {
  const rows = [{ code: '```{r}\n"<i>"\n```', results: [{ text: '<i>' }] }];
  expect(writeWebPage([{ title: '<i>', rows }], '')).not.toContain('<i>');
});
