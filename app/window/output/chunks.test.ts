import { expect, test } from 'vitest';
import { fenced, readChunk } from './chunks';

const f = '```';

test.each([
  ['x <- 1', `${f}{r}\nx <- 1\n${f}`],
  [`${f}{r}\nx\n${f}`, `${f}{r}\nx\n${f}`],
  [`${f}{python}\nx\n${f}\n`, `${f}{python}\nx\n${f}\n`],
  [`${f}{r}\nx`, `${f}{r}\nx\n${f}`],
])('%j becomes the cell %j', (code, cell) => expect(fenced(code)).toBe(cell));

test.each([
  [`${f}{r}\nx\ny\n${f}`, { lang: 'r', code: 'x\ny', eval: true }],
  [`Some words\n${f}{R  }\r\nx\n${f}`, { lang: 'r', code: '\nx', eval: true }],
  [`${f}{python}\nprint(1)\n${f}`, { lang: 'python', code: 'print(1)', eval: true }],
  [`${f}{Python eval=FALSE}\nx\n${f}`, { lang: 'python', code: 'x', eval: 'FALSE' }],
  [`${f}{r echo=TRUE eval=FALSE}\nx\n${f}`, { lang: 'r', code: 'x', eval: 'FALSE' }],
  [`${f}{r}\na\n${f}\nand\n${f}{r}\nb\n${f}`, { lang: 'r', code: `a\n${f}\nand\n${f}{r}\nb`, eval: true }],
  [`${f}{r}\nx`, undefined],
  [`${f}{sql eval=TRUE}\nselect 1\n${f}`, undefined],
  ['# A title', undefined],
])('%j is read as %j', (cell, chunk) => expect(readChunk(cell)).toEqual(chunk));
