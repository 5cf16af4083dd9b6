import { input, rCall } from '../base';
import { CannotRun, type Help } from '../base/define';

/** A probability distribution: what all its dialogs have in common. */
export interface Distribution {
  /** As titles have it. */
  name: string;
  /** Begins the ids of its dialogs. */
  id: string;
  icon: string;
  /** Ends the names of its four functions in R, such as dnorm, pnorm, qnorm and rnorm. */
  r: string;
  /** Where they come from: stats, unless given. */
  package?: string;
  /** In the order of R's arguments. */
  parameters: Record<string, Parameter>;
  /** Why there is no distribution with such parameters together. */
  conflict?(typed: Typed): string | false;
  /** What it describes and how its parameters shape it. */
  about: string;
}

export interface Parameter {
  label: string;
  /** Empty unless given. */
  value?: string;
  /** The value, unless given. */
  placeholder?: string;
  /** R's name for it, where the control has another. */
  argument?: string;
  /** How the titles of charts call it: by its label, unless given. */
  short?: string;
  /** With what there is a chart to draw: any number, unless given. */
  accepts?: keyof typeof ranges;
  /** Below it, the density grows without end at an edge of the distribution. */
  endlessBelow?: number;
  /** Below it, some values lie so far out that a chart with them shows a mere spike. */
  farOutBelow?: number;
}

const ranges = {
  positive: { holds: (value: number) => value > 0, text: 'must be greater than 0' },
  notNegative: { holds: (value: number) => value >= 0, text: 'must not be less than 0' },
  probability: { holds: (value: number) => value >= 0 && value <= 1, text: 'must lie between 0 and 1' },
  count: { holds: (value: number) => value >= 0 && Number.isInteger(value), text: 'must be a whole number' },
};

/** R's functions: the density or the probability of a value, the distribution function, quantiles, and samples. */
type Purpose = 'd' | 'p' | 'q' | 'r';

export type Typed = Record<string, string>;

/** The same distribution, where a dialog asks for a parameter in another way. */
export const asking = (
  distribution: Distribution,
  changes: Record<string, Partial<Parameter>>,
): Distribution => ({
  ...distribution,
  parameters: Object.fromEntries(
    Object.entries(distribution.parameters).map(([key, parameter]) => [
      key,
      { ...parameter, ...changes[key] },
    ]),
  ),
});

/** What the dialogs of all distributions say of themselves; they look at no dataset. */
export const titled = ({ icon }: Distribution, title: string) => ({
  title,
  name: title,
  icon,
  datasetRequired: false,
  splitProcessing: false,
});

/** A box for each parameter. */
export const parameterInputs = ({ parameters }: Distribution) =>
  Object.fromEntries(
    Object.entries(parameters).map(([key, { label, value = '', placeholder = value }]) => [
      key,
      input({ label, value, placeholder, type: 'numeric', allow_spaces: true, required: true }),
    ]),
  );

/** Refuses a value that R would answer with NaN. */
export function check(label: string, value: string, accepts: keyof typeof ranges) {
  const { holds, text } = ranges[accepts];
  if (!holds(Number(value))) refuse(`"${label}" ${text}.`);
}

function refuse(reason: string): never {
  throw new CannotRun('The distribution has no such values', reason);
}

/** Refuses to draw what R has no finite values for; elsewhere, R's answer tells. */
export function checkParameters({ parameters, conflict }: Distribution, typed: Typed) {
  for (const [key, { label, accepts }] of Object.entries(parameters))
    if (accepts) check(label, typed[key] ?? '', accepts);
  const reason = conflict?.(typed);
  if (reason) refuse(reason);
}

/** The R call of one of a distribution's functions, with the parameters that were typed. */
export function callOf(
  { package: from = 'stats', r, parameters }: Distribution,
  purpose: Purpose,
  first: string,
  typed: Typed,
  more: Typed = {},
): string {
  const given = Object.entries(parameters).map(([key, { argument = key }]) => [argument, typed[key] ?? '']);
  return rCall(`${from}::${purpose}${r}`, first, Object.fromEntries(given), more);
}

/** The title of a distribution's charts. */
export function chartTitle({ name, parameters }: Distribution, typed: Typed): string {
  const values = Object.entries(parameters).map(
    ([key, { label, short = label }]) => `${short}=${typed[key]}`,
  );
  const line = values.join(', ');
  // A narrow page would cut off longer ones.
  return `${name} Distribution:\n${line.length > 32 ? values.join(',\n') : line}`;
}

/** The help of a dialog: what it does, and then what holds for all dialogs of its distribution. */
export function helpOn(distribution: Distribution, purpose: Purpose, does: string): Help {
  const { r, package: from = 'stats', parameters, about } = distribution;
  const names = Object.entries(parameters).map(([key, { argument = key }]) => argument);
  const given = names.join(', ');
  const meanings = Object.entries(parameters).map(
    ([key, { label, argument = key }]) => `- \`${argument}\`: ${label.toLowerCase()}`,
  );
  const count = names.includes('n') ? 'nn' : 'n';
  return {
    r: `help(${purpose}${r}, package=${from})`,
    body: `
**Description**

${does}
${about}

**Usage**

    d${r}(x, ${given})
    p${r}(q, ${given}, lower.tail = TRUE)
    q${r}(p, ${given}, lower.tail = TRUE)
    r${r}(${count}, ${given})

**Arguments**

- \`x\`, \`q\`: values of the variable
- \`p\`: probabilities
- \`${count}\`: how many numbers to draw
${meanings.join('\n')}
- \`lower.tail\`: whether probabilities count from the lower end, or else from the upper one`,
  };
}
