import { expect, test } from 'vitest';
import { labelText } from './control';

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
