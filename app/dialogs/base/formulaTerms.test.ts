import { execFileSync } from 'node:child_process';
import { expect, test } from 'vitest';
import type { ColumnProperties } from '../../shared/backend';
import {
  getFixedEffectsandCovariates,
  listOfAll2WayInteractions,
  listOfAllNWayInteractions,
  measuresOf,
  readFormula,
} from './formulaTerms';

test('a formula has the terms that R finds in it', () => {
  const formulas = [
    'a + b*c + größe - 1',
    '(a + b + c)^2 - a:b',
    '-1 + a/b/c',
    '(a + b)/c + d %in% a',
    'a*b:c^2',
    'a*(b + log(x, base = (2))) + I(x^2) + `d`:a',
    'splines::ns(x, 3)*a + (b)',
  ];
  const labels = (terms: string[][]) => terms.map((term) => [...term].sort().join(' ')).sort();
  const script = `formulas <- jsonlite::fromJSON(file("stdin"))
    cat(jsonlite::toJSON(lapply(formulas, function(text) {
      table <- attr(terms(as.formula(paste("~", text))), "factors") > 0
      lapply(seq_len(ncol(table)), function(term) gsub(" ", "", rownames(table)[table[, term]]))
    })))`;
  const found = execFileSync('Rscript', ['-e', script], {
    input: JSON.stringify(formulas),
    encoding: 'utf8',
  });
  const own = formulas.map((formula) => labels([...new Set(readFormula(formula).flat())]));
  expect(own).toEqual((JSON.parse(found) as string[][][]).map(labels));
});

test('a formula is read into factors, covariates and interactions', () => {
  const column = (name: string, measure: string) =>
    ({ Name: [name], Measure: [measure] }) as ColumnProperties;
  const measures = measuresOf([
    column('a', 'factor'),
    column('b', 'nominal'),
    column('c', 'ordinal'),
    column('x', 'scale'),
    column('t', 'string'),
  ]);
  expect(getFixedEffectsandCovariates('a + b*c + x^2 + 1 + t + a', measures)).toEqual({
    fixedEffects: ['a', 'b', 'c'],
    covariates: ['x'],
  });
  expect(listOfAll2WayInteractions('a*b + a:b + a*b*c')).toEqual(['a:b']);
  expect(listOfAllNWayInteractions('a*b + a:b + a*b*c')).toEqual(['a:b', 'a:b:c']);
  expect(listOfAllNWayInteractions('(a + b + c)^2')).toEqual(['a:b', 'a:c', 'b:c']);
});
