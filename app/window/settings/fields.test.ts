// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { DefaultAppConfigurations } from '../../shared/settings';
import { changedFields, fillFields, numberBox, plainChoice, readFields } from './fields';

test('a setting that its list does not know stays as it is', () => {
  document.body.append(plainChoice('outputTableFont', 'Font', ['serif', 'mono']));
  fillFields({ outputTableFont: 'mono' });
  expect(readFields(DefaultAppConfigurations)).toEqual({ outputTableFont: 'mono' });
  fillFields({ outputTableFont: 'Georgia' });
  expect(readFields(DefaultAppConfigurations)).toEqual({});
});

test('only what the person has changed is stored anew', () => {
  const place = document.createElement('div');
  place.append(numberBox('decimaldigits', 'Digits'), numberBox('maxfactorcount', 'Levels'));
  const shown = { ...DefaultAppConfigurations, decimaldigits: 6 };
  fillFields(shown, place);
  expect(changedFields(shown, DefaultAppConfigurations, place)).toEqual({});
  fillFields({ maxfactorcount: 50 }, place);
  expect(changedFields(shown, DefaultAppConfigurations, place)).toEqual({ maxfactorcount: '50' });
});
