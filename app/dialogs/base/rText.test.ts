import { expect, test } from 'vitest';
import { removenewline } from './tidy';
import { createfacets, getVariablesInMixedModel, stringWithFacetsForPlotOfMeans } from './userHelpers';

test.each([
  ['x +\n\t + y', 'x + y'],
  ['c(a, , b)', 'c(a, b)'],
  ['a\n\n \n\n\tb', 'a\n\tb'],
  ['a\n    b', 'a\n\tb'],
  ['paste("a, , b", \'+ +\') # a + + b\n\n\nc', 'paste("a, , b", \'+ +\') # a + + b\nc'],
])('%j is tidied to %j', (code, tidied) => expect(removenewline(code)).toBe(tidied));

test.each([
  ['', '', '', 'free', ''],
  [[], [], [], ['none'], ''],
  [[], ['c'], [], ['free_y'], ' +\n  facet_grid(. ~ c, scales = "free_y")'],
  ['g', 'c', 'r', 'free_x_and_y', ' +\n  facet_wrap(~ g, scales = "free")'],
  ['', 'c', 'r', '', ' +\n  facet_grid(r ~ c)'],
  ['', '', 'r', 'none', ' +\n  facet_grid(r ~ .)'],
  ['', 'c', '', 'free_x', ' +\n  facet_grid(. ~ c, scales = "free_x")'],
])('panels by wrap %j, column %j, row %j and scale %j', (wrap, column, row, scale, text) => {
  expect(createfacets(wrap, column, row, scale)).toBe(text);
});

test.each([
  [[], [], [], ''],
  [[], ['sex'], [], 'sex'],
  [['sex'], [], ['city'], 'ERROR'],
])('means in panels by row %j, column %j and wrap %j', (row, column, wrap, variable) => {
  expect(stringWithFacetsForPlotOfMeans(row, column, wrap)).toBe(variable);
});

test('each variable of a mixed model is named once', () => {
  expect(getVariablesInMixedModel('y', 'g', { x: 'x' }, { f: 'f' }, ['x', 'h'])).toBe("'y','g','x','f','h'");
});
