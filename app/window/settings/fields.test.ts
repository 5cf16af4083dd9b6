// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { DefaultAppConfigurations } from '../../shared/settings';
import { fillFields, plainChoice, readFields } from './fields';

test('a setting that its list does not know stays as it is', () => {
  document.body.append(plainChoice('outputTableFont', 'Font', ['serif', 'mono']));
  fillFields({ outputTableFont: 'mono' });
  expect(readFields(DefaultAppConfigurations)).toEqual({ outputTableFont: 'mono' });
  fillFields({ outputTableFont: 'Georgia' });
  expect(readFields(DefaultAppConfigurations)).toEqual({});
});
