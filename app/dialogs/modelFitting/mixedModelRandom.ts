/** R text for what varies between the nesting units of a mixed model. */
import { CannotRun, type Context, levelsOf, rString } from '../base';
import { measuresOf } from '../base/formulaTerms';
import type { MixedValues } from './mixedModelParts';

/** The part of the formula that varies between the nesting units. */
export function randomTerm(
  { tvarbox2: fixed, Cov: structure, randomvars, NestingVar: unit }: MixedValues,
  { columns }: Context,
): string {
  const slopes = randomvars.join(' + ');
  const refuse = (reason: string) => {
    throw new CannotRun(
      'Covariance structure',
      `The covariance structure you selected: ${structure} is invalid${reason}`,
    );
  };
  if (structure === 'Intercept Only') {
    if (slopes)
      refuse(
        ` as you are attempting to analyze the random variance of: ${randomvars.join(', ')} within nesting unit: ${unit}. Please select a different covariance structure or remove the variable(s) from the random effects box.`,
      );
    return `(1 | ${unit})`;
  }
  if (!slopes)
    refuse(
      fixed
        ? `, as you have selected a nesting unit: ${unit} but have not added variables producing slopes within the nesting unit. You need to select a different covariance structure or add variables`
        : ', you need to select Intercept Only or add variable(s) to the random effects',
    );
  if (structure === 'Slopes only')
    return randomvars.map((variable) => `(0 + ${variable} | ${unit})`).join(' + ');
  if (!structure.includes('uncorrelated')) return `(${slopes} | ${unit})`;
  const apart = randomvars.flatMap((variable) => apartFromOthers(variable, columns));
  return apart.join() === randomvars.join()
    ? `(${slopes} || ${unit})`
    : [`(1 | ${unit})`, ...apart.map((slope) => `(0 + ${slope} | ${unit})`)].join(' + ');
}

/**
 * The terms of a variable that may vary without each other. In R's short form, `||`, the levels of a factor stay together,
 * beside an intercept that says the same as all of them.
 */
function apartFromOthers(variable: string, columns: Context['columns']): string[] {
  const measure = measuresOf(columns).get(variable);
  if (measure === 'string')
    throw new CannotRun(
      'Covariance structure',
      `Make ${variable} a factor first, so that its levels are known: right-click it in the Variables view.`,
    );
  if (measure === 'logical') return [`as.numeric(${variable})`];
  const [, ...others] = levelsOf(variable, columns);
  return others.length ? others.map((level) => `as.numeric(${variable} == ${rString(level)})`) : [variable];
}
