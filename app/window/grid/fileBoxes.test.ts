// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { makeCsvContent, readCsvOptions, showFile } from './fileBoxes';

test.each([
  [{}, { csvHeader: 'TRUE', csv_sep: ',', delim: '.' }],
  [
    { '[value=";"]': true, '[name=decichar][value=","]': true },
    { csvHeader: 'TRUE', csv_sep: ';', delim: ',' },
  ],
  [
    { '[value="\t"]': true, '#colHeadersPresent': false },
    { csvHeader: 'FALSE', csv_sep: '\t', delim: '.' },
  ],
  [{ '#othercharfieldSep': '|' }, { csvHeader: 'TRUE', csv_sep: '|', delim: '.' }],
])('the choices %j are sent as %j', (choices, options) => {
  const content = makeCsvContent();
  for (const [selector, choice] of Object.entries(choices)) {
    const input = content.querySelector(selector) as HTMLInputElement;
    if (typeof choice === 'string') input.value = choice;
    else input.checked = choice;
    input.dispatchEvent(new Event('input', { bubbles: true }));
  }
  expect(readCsvOptions(content)).toEqual(options);
});

const latest = { csvHeader: 'TRUE', csv_sep: ';', delim: '.' } as const;

test.each([
  ['name,height\n"Smith; Ann",1.7\n', ',', '.'],
  ['1,7;2,5\r\n-3,1;4\r\n', ';', ','],
  ['a b\tc\n1.5\t2\n', '\t', '.'],
  ['a b\n1 2\n', ' ', '.'],
  ['a    b  c\n1    2  3\n', ' ', '.'],
  ['a|b\n1|2\n', '|', '.'],
  ['a,b,c\n1,2,3\n4,5\n6,7,8\n', ',', '.'],
  ['one column\n1\n', ';', '.'],
  ['answer\nIt is good\nI like it\nYes\nNo\nNever\n', ';', '.'],
  ['"Betrag";"Text"\n"-2.850,00";"a, b"\n', ';', ','],
  ['town;people\nUlm;126.329\nBerlin;3.677.472\n', ';', ','],
  ['town;people;share\nUlm;126,329;1.5\n', ';', '.'],
  ['town,people,share\nUlm,"126,329","1,5"\n', ',', '.'],
  ['Kreise, Stand 2021\nKreis;2020;2021\nUlm, Stadt;1,5;2\nGera;3;4\n___\n© Amt, 2023\n', ';', ','],
])('for a file that begins with %j, the separator %j is chosen', (firstLines, csv_sep, delim) => {
  const content = makeCsvContent();
  showFile(content, firstLines, latest);
  expect(readCsvOptions(content)).toEqual({ csvHeader: 'TRUE', csv_sep, delim });
});
