// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { labelText } from './control';
import { describeFields } from './labels';

test.each([
  ['No. of clusters', 'No. of clusters', ''],
  ['Enter variable name(s)', 'Enter variable name(s)', ''],
  ['Opacity (0-1)', 'Opacity', ' (0-1)'],
  ['Color, specify a factor variable', 'Color,', ' specify a factor variable'],
  ['LSL - the lower limit (type NA for none)', 'LSL', ' - the lower limit (type NA for none)'],
  ['Bars. Note: not with a fill', 'Bars', '. Note: not with a fill'],
])('the label "%s" is split into its name and its remark', (text, name, remark) => {
  const marked = remark && `<span class="remark">${remark}</span>`;
  expect(labelText(text).text).toBe(name + marked);
});

test('screen readers tell fields of the same name apart, and hear which ones are required', () => {
  document.body.innerHTML = `<div>
    <p class="heading" id="x">Horizontal axis</p><div><label for="x1">From</label><input id="x1"></div>
    <p class="heading" id="y">Vertical axis</p><div><label for="y1">From</label><input id="y1"></div>
    <label for="name">Name<span class="required">*</span></label><input id="name"></div>`;
  describeFields(document.body);
  const marks = (mark: string) =>
    [...document.querySelectorAll('input')].map((field) => field.getAttribute(mark));
  expect(marks('aria-describedby')).toEqual(['x', 'y', null]);
  expect(marks('aria-required')).toEqual([null, null, 'true']);
});
