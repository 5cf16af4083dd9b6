import { expect, test } from 'vitest';
import { readCells, writeCells } from './tabbedText';

test.each([
  [
    'a\tb\r\nc\t\r\n',
    [
      ['a', 'b'],
      ['c', ''],
    ],
  ],
  [
    '"two\nlines"\t"a ""b"""\n1\t2',
    [
      ['two\nlines', 'a "b"'],
      ['1', '2'],
    ],
  ],
  ['5" pipe\t"x" y', [['5" pipe', '"x" y']]],
  // The last cell of a column may be empty.
  ['1\n\n', [['1'], ['']]],
  ['\t', [['', '']]],
  ['one', [['one']]],
])('the clipboard text %j holds the cells %j', (text, cells) => {
  expect(readCells(text)).toEqual(cells);
  expect(readCells(writeCells(cells))).toEqual(cells);
});
