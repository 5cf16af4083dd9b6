// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { makeCsvContent, readCsvOptions } from './fileBoxes';

const own = { csvHeader: 'TRUE', csv_sep: ',', delim: '.' } as const;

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
  const content = makeCsvContent(own);
  for (const [selector, choice] of Object.entries(choices)) {
    const input = content.querySelector(selector) as HTMLInputElement;
    if (typeof choice === 'string') input.value = choice;
    else input.checked = choice;
    input.dispatchEvent(new Event('input', { bubbles: true }));
  }
  expect(readCsvOptions(content)).toEqual(options);
});

test("a sign can't stand between fields and in numbers", () => {
  const content = makeCsvContent(own);
  document.body.replaceChildren(content);
  const decimal = content.querySelector('[name=decichar][value=","]') as HTMLInputElement;
  const isValid = () => [...content.querySelectorAll('input')].every((input) => input.checkValidity());
  expect(isValid()).toBe(true);
  decimal.click();
  expect(isValid()).toBe(false);
});

test.each([
  own,
  { csvHeader: 'FALSE', csv_sep: '\t', delim: ',' } as const,
  { csvHeader: 'TRUE', csv_sep: '|', delim: '.' } as const,
])('what R has found out is chosen: %j', (options) => {
  expect(readCsvOptions(makeCsvContent(options))).toEqual(options);
});
