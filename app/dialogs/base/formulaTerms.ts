import type { ColumnProperties } from '../../shared/backend';

/** What a variable is measured on, by its name. */
type Measures = Map<string, string>;

export const measuresOf = (columns: ColumnProperties[]): Measures =>
  new Map(columns.map(({ Name, Measure }) => [Name[0] ?? '', Measure[0] ?? '']));

const factors = ['factor', 'ordered', 'nominal', 'ordinal'];

export const isFactor = (variable: string, measures: Measures) =>
  factors.includes(measures.get(variable) ?? '');

const withoutBlanks = (formula: string) => formula.replace(/\s/g, '');

/** The factors and the numeric variables of a model formula, in the order in which they first come. */
export function getFixedEffectsandCovariates(formula: string, measures: Measures) {
  const names = [...new Set(withoutBlanks(formula).split(/[*+:^]/))];
  return {
    fixedEffects: names.filter((name) => isFactor(name, measures)),
    covariates: names.filter((name) => measures.get(name) === 'scale'),
  };
}

/** The interactions of a model formula, such as "a:b" for a*b. */
export const listOfAllNWayInteractions = (formula: string): string[] => {
  const terms = withoutBlanks(formula)
    .split('+')
    .filter((term) => /[*:]/.test(term));
  return [...new Set(terms.map((term) => term.replaceAll('*', ':')))];
};

export const listOfAll2WayInteractions = (formula: string): string[] =>
  listOfAllNWayInteractions(formula).filter((term) => term.split(':').length === 2);
