/** What the operators of the builders make of variables, and where that goes in a text. */

/** Says why an operator cannot be used on the variables that were moved. */
export class FormulaError extends Error {}

export interface Addition {
  text: string;
  /** Stands between the addition and the text beside it; without it the addition goes in as it is. */
  joint?: string;
}

export type Writes = (variables: string[], operator: string, dataset: string) => Addition;

/** The variables with the operator between them. */
export const joined: Writes = (variables, sign) => ({
  text: variables.join(` ${sign} `),
  joint: variables.length > 1 ? '+' : sign,
});

/** The operator alone. */
export const symbol: Writes = (_, sign) => ({ text: ` ${sign}   ` });

const withData = (text: string, dataset: string) => text.replaceAll('{data}', () => dataset);

/** A text as it stands; "{data}" is the active dataset. */
export const call =
  (text: string): Writes =>
  (_variables, _operator, dataset) => ({ text: withData(text, dataset) });

/** Each variable between two texts; without one, they stand alone. */
const around = ([first = '', ...others]: string[], before: string, after: string) =>
  [first, ...others].map((name) => before + name + after);

/** A call for each variable; several are added up. */
export const summed =
  (before: string, after = ')'): Writes =>
  (variables, _, dataset) => ({
    text: withData(around(variables, before, after).join(' + '), dataset),
    joint: '+',
  });

/** The function that the operator is called like. */
export const plain: Writes = (variables, name, dataset) => summed(`${name}(`)(variables, name, dataset);

/** A call for each variable; several are pasted together as texts. */
export const pasted =
  (before: string, after = ')'): Writes =>
  (variables) => {
    const texts = around(variables, before, after).join(' , ');
    return { text: variables.length > 1 ? `paste(${texts}, sep='_')` : texts, joint: ' ' };
  };

/** A call for one variable. */
export const alone =
  (before: string, after?: string): Writes =>
  (variables, operator, dataset) => {
    if (variables.length > 1)
      throw new FormulaError(
        `The function ${operator} does not support multiple variables, please select one variable and retry`,
      );
    return pasted(before, after)(variables, operator, dataset);
  };

export const daysBetween: Writes = (variables) => {
  if (variables.length === 1)
    throw new FormulaError('The function Date Difference requires 2 variables to be selected, please retry');
  const [first, second] = variables.length === 2 ? variables : ['variable 1', 'variable 2'];
  return { text: `as.double(difftime(time1= ${first}, time2 =${second}, units=c("days")))`, joint: ' ' };
};

export const concatenated: Writes = (variables) => {
  if (variables.length === 1)
    throw new FormulaError('The function Concatenate requires multiple variables, please retry');
  const texts = variables.length ? variables.join(',') : 'variable 1, variable 2...';
  return { text: `paste(${texts}, sep ="" )`, joint: ' ' };
};

/** The powers of each variable up to a typed degree. */
export function polynomial(variables: string[], degree: string): Addition {
  if (!/^\d+$/.test(degree)) throw new FormulaError(`The degree "${degree}" is no whole number`);
  const powers = Array.from({ length: Number(degree) }, (_, index) => index + 1);
  const terms = variables.flatMap((name) => powers.map((power) => `I(${name}^${power})`));
  return { text: terms.join(' + '), joint: '+' };
}

/** The interactions between so many variables each. */
export function interactions(variables: string[], ways: number): Addition {
  if (variables.length < ways)
    throw new FormulaError('You need to select N or more variables when creating All N Way interactions');
  return { text: combinations(variables, ways).join(' + '), joint: '+' };
}

/** All choices of `size` variables, each joined by colons; those that leave out the first ones come first. */
export function combinations(variables: string[], size: number): string[] {
  const choose = (from: number, left: number): string[][] => {
    if (left === 0) return [[]];
    if (variables.length - from < left) return [];
    const taken = choose(from + 1, left - 1).map((rest) => [variables[from] as string, ...rest]);
    return [...choose(from + 1, left), ...taken];
  };
  return choose(0, size).map((names) => names.join(':'));
}

const sign = /[-+*^/:%]/;

/** The end of a text that waits for something to follow. */
const unfinished = /[-+*^/:%(,<>=!&|~]\s*$/;

/**
 * Puts an addition into a text at the cursor, joined to what stands beside it. Gives the whole new text, or,
 * for an editor that keeps its own text, only the piece to insert.
 */
export function place(addition: Addition, text: string, cursor: number, form: 'whole' | 'piece'): string {
  const { text: added, joint } = addition;
  const whole = form === 'whole';
  const [left, right] = [text.slice(0, cursor), text.slice(cursor)];
  if (joint === undefined || text === '') return whole ? left + added + right : added;
  if (cursor === 0) return whole ? `${added} ${joint} ${text}` : `${added} ${joint}`;
  if (cursor >= text.length) {
    const end = added && unfinished.test(text) ? added : `${joint} ${added}`;
    return `${whole ? text : ''} ${end}`;
  }

  const [before, after] = [left.trim(), right.trim()];
  const between = (piece: string) => (whole ? `${before} ${piece} ${after}` : ` ${piece} `);
  if (sign.test(before.slice(-1))) return between(`${added} ${joint}`);
  if (sign.test(after.slice(0, 1))) return between(`${joint} ${added}`);
  return whole ? left + added + right : added;
}
