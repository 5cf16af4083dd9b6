/**
 * Functions that dialogs in files of their own call by these names. Terms and variables come and go as records whose
 * keys are also their values, such as `{ age: 'age' }`.
 */
import { rString } from '../../shared/rText';
import { getActiveDataset, getColumns } from '../../window/datasets/active';
import { send } from '../../window/host';
import { facetCall } from './facets';
import * as formula from './formulaTerms';

type Terms = Record<string, string>;
type Effects = Record<'fixedEffects' | 'covariates', Terms>;
type Attributes = Record<string, Record<'Name' | 'Type' | 'ColClass' | 'Measure', string | undefined>>;

/** A choice as a drop-down gives it: a list of one text or none. */
type Choice = string | string[] | undefined;

const asTerms = (names: string[]): Terms => Object.fromEntries(names.map((name) => [name, name]));

const activeColumns = () => getColumns(getActiveDataset()) ?? [];

export const fetchAllColumnAttributes = (): Attributes =>
  Object.fromEntries(
    activeColumns().map(({ Name: [Name], Type: [Type], ColClass: [ColClass], Measure: [Measure] }) => [
      Name,
      { Name, Type, ColClass, Measure },
    ]),
  );

export function getFixedEffectsandCovariates(text: string): Effects {
  const measures = formula.measuresOf(activeColumns());
  const { fixedEffects, covariates } = formula.getFixedEffectsandCovariates(text, measures);
  return { fixedEffects: asTerms(fixedEffects), covariates: asTerms(covariates) };
}

export const checkSingleDepVar = ({ fixedEffects, covariates }: Effects) =>
  Object.keys(fixedEffects).length + Object.keys(covariates).length;

export const listOfAll2WayInteractions = (text: string, covariates: Terms = {}) =>
  asTerms(formula.listOfAll2WayInteractions(text).filter((term) => !Object.hasOwn(covariates, term)));

export const listOfAllNWayInteractions = (text: string) => asTerms(formula.listOfAllNWayInteractions(text));

/** The names as R texts, each once. */
export const getVariablesInMixedModel = (
  response: string,
  nesting: string,
  covariates: Terms,
  fixedEffects: Terms,
  random: string[],
) =>
  [...new Set([response, nesting, ...Object.keys(covariates), ...Object.keys(fixedEffects), ...random])]
    .map((name) => rString(name, "'"))
    .join();

export const getNoOFFactorVariablesInFixedEffectsRandomEffects = (
  fixedEffects: Terms,
  random: string[],
  attributes: Attributes,
) => {
  const measures = new Map(Object.entries(attributes).map(([name, { Measure = '' }]) => [name, Measure]));
  return [...new Set([...Object.keys(fixedEffects), ...random])].filter((name) =>
    formula.isFactor(name, measures),
  ).length;
};

/** What splits a chart into panels, to stand behind its R text. */
export function createfacets(wrap: Choice, column: Choice, row: Choice, scale: Choice): string {
  const call = facetCall(String(wrap ?? ''), String(column ?? ''), String(row ?? ''), String(scale ?? ''));
  return call && ` +\n  ${call}`;
}

/** The one variable that splits a chart of means; "ERROR" when there are several. */
export function stringWithFacetsForPlotOfMeans(row: Choice, column: Choice, wrap: Choice): string {
  const [variable = '', ...others] = [row, column, wrap].flatMap((choice) => choice || []);
  return others.length ? 'ERROR' : variable;
}

export const hasWritePermission = (folder: string): Promise<boolean> => send('mayWriteInto', { folder });
