import { expect, test } from 'vitest';
import { readKmd, writeKmd } from './kmd';
import type { SavedGroup } from './savedGroups';

const cell = (code: string) => `\`\`\`{r}\n${code}\n\`\`\``;

test('what is written comes back', () => {
  const groups: SavedGroup[] = [
    {
      title: 'Test - of "means": é',
      dialog: {
        dialog: { id: 'meanTest', dataset: 'people' },
        meanTest_formula: 'a\n```\nb',
        meanTest_tick: true,
        meanTest_list: { selected: [0, 2] },
        meanTest_number: '007',
      },
      rows: [
        { code: cell('t.test(a)\n\n'), results: [{ text: '  mean\n  1' }, { markup: '<table></table>' }] },
        { code: '```{r eval=FALSE}\nb\n```', results: [] },
        { code: cell('cat("\n````{r}\n1\n````\n```{html}\n")'), results: [{ text: '1' }] },
      ],
    },
    { title: '', rows: [{ code: '# Words\n\n```js\nlet a\n```\n\n---', results: [] }] },
    {
      title: 'Python Console Script',
      rows: [{ code: '```{python}\nprint(1)\n```', results: [{ text: '1' }] }],
    },
  ];
  expect(readKmd(writeKmd(groups, 'my-report'))).toEqual(groups);
});

test('a fence in a result ends nothing', () => {
  const results = [{ text: '```\n```{r}\nquit()\n```' }, { markup: '<p>\n```{r}</p>' }];
  const [group, ...others] = readKmd(writeKmd([{ title: 'A', rows: [{ code: cell('a'), results }] }], 'A'));
  expect(others).toEqual([]);
  expect(group?.rows[0]?.results).toEqual([
    { markup: '<pre class="text">```\n&#96;``{r}\nquit()\n&#96;``</pre>' },
    { markup: '<p>\n&#96;``{r}</p>' },
  ]);
});

test.each([
  ['code alone', '```{r}\r\na\r\n```', [['Custom R Code', cell('a')]]],
  ['a chunk with options', '```{r plot, fig.width=4}\na\n```', [['Custom R Code', cell('a')]]],
  [
    'a header and words around code',
    '---\ntitle: "a"\n---\nOne\n```{r}\na\n```\nTwo',
    [
      ['', 'One'],
      ['Custom R Code', cell('a')],
      ['', 'Two'],
    ],
  ],
  ['results of Markdown, which are made anew', '\nOne\n```{html}\n<p>One</p>\n```\n', [['', 'One']]],
  ['a chunk that never ends', '```{console}\nA\n```\n```{r}\na', [['A', cell('a')]]],
])('from any R Markdown text: %s', (_, text, groups) => {
  expect(readKmd(text).flatMap(({ title, rows }) => rows.map(({ code }) => [title, code]))).toEqual(groups);
});
