import { rString } from '../shared/rText';
import { escapeMarkup } from '../window/markup/escape';

interface Scope {
  data: unknown;
  /** The element of the innermost loop, and its place. */
  item?: unknown;
  index?: number;
}

type Piece = string | ((scope: Scope) => string);

const filters: Record<string, (text: string) => string> = {
  '': escapeMarkup,
  safe: (text) => text,
  string: (text) => rString(text),
};

/**
 * Fills in a text of the dialogs' template language: `{{path}}`, `{{path | safe}}`, `{{path | string}}` (an R
 * string literal), `{{if (…)}} … {{#else}} … {{/if}}` and `{{each(…)}} … {{/each}}`. What a tag gives is not
 * read again.
 */
export function renderTemplate(template: string, data: unknown): string {
  const parts = template.split(/\{\{\s*(.*?)\s*\}\}/s);
  let at = 0;

  function readUntil(...ends: string[]): Piece[] {
    const pieces: Piece[] = [];
    while (at < parts.length) {
      const text = parts[at++] as string;
      if (text) pieces.push(text);
      const tag = parts[at++];
      if (tag === undefined) break;
      if (ends.includes(tag)) return pieces;
      pieces.push(readTag(tag));
    }
    if (ends.length) throw new Error(`A template lacks its {{${ends[0]}}}.`);
    return pieces;
  }

  function readTag(tag: string): Piece {
    const [, word, inner = ''] = /^(if|each)\s*\((.*)\)$/s.exec(tag) ?? [];
    if (word === 'if') {
      const holds = readExpression(inner);
      const yes = readUntil('/if', '#else');
      const no = parts[at - 1] === '#else' ? readUntil('/if') : [];
      return (scope) => write(holds(scope) ? yes : no, scope);
    }
    if (word === 'each') {
      const list = readPath(inner.trim().replace(/^options\./, ''));
      const body = readUntil('/each');
      return (scope) =>
        [list(scope) ?? []]
          .flat()
          .map((item, index) => write(body, { ...scope, item, index }))
          .join('');
    }
    const [path = '', filter = ''] = tag.split(/\s*\|\s*/);
    const apply = filters[filter];
    if (!apply) throw new Error(`A template asks for "${filter}", which is no filter.`);
    const value = readPath(path);
    return (scope) => apply(String(value(scope) ?? ''));
  }

  return write(readUntil(), { data });
}

const write = (pieces: Piece[], scope: Scope) =>
  pieces.map((piece) => (typeof piece === 'string' ? piece : piece(scope))).join('');

function readPath(path: string): (scope: Scope) => unknown {
  const [first = '', ...steps] = path.replace(/\[(\d+)\]/g, '.$1').split('.');
  const begin = (scope: Scope) => {
    if (first === '@index') return scope.index;
    return first === '@this' ? scope.item : field(scope.data, first);
  };
  return (scope) => steps.reduce(field, begin(scope));
}

function field(value: unknown, name: string): unknown {
  if (typeof value !== 'object' || value === null || !Object.hasOwn(value, name)) return undefined;
  return (value as Record<string, unknown>)[name];
}

type Test = (scope: Scope) => unknown;

const constants: Record<string, unknown> = { true: true, false: false, null: null, undefined: undefined };

const comparisons: Record<string, (a: unknown, b: unknown) => boolean> = {
  // biome-ignore lint/suspicious/noDoubleEquals: templates count on "2" == 2 and on "" == 0.
  '==': (a, b) => a == b,
  // biome-ignore lint/suspicious/noDoubleEquals: as above.
  '!=': (a, b) => a != b,
  '===': (a, b) => a === b,
  '!==': (a, b) => a !== b,
};

/** Reads what stands in an `if`: operands, comparisons, `!`, `&&`, `||` and parentheses. */
function readExpression(text: string): Test {
  const words = text.match(/"[^"]*"|'[^']*'|[!=]==?|&&|\|\||[!()]|[^\s!=&|()"']+/g) ?? [];
  let at = 0;
  const take = (word: string) => words[at] === word && ++at > 0;

  function either(): Test {
    let left = both();
    while (take('||')) {
      const [one, other] = [left, both()];
      left = (scope) => one(scope) || other(scope);
    }
    return left;
  }

  function both(): Test {
    let left = comparison();
    while (take('&&')) {
      const [one, other] = [left, comparison()];
      left = (scope) => one(scope) && other(scope);
    }
    return left;
  }

  function comparison(): Test {
    const left = operand();
    const compare = comparisons[words[at] ?? ''];
    if (!compare) return left;
    at++;
    const right = operand();
    return (scope) => compare(left(scope), right(scope));
  }

  function operand(): Test {
    if (take('!')) {
      const denied = operand();
      return (scope) => !denied(scope);
    }
    if (take('(')) {
      const inner = either();
      if (!take(')')) throw new Error(`A ")" is missing in the template test "${text}".`);
      return inner;
    }
    const word = words[at++];
    if (word === undefined) throw new Error(`The template test "${text}" ends too early.`);
    if (/^["']/.test(word)) return () => word.slice(1, -1);
    if (/^-?\d+$/.test(word)) return () => Number(word);
    if (Object.hasOwn(constants, word)) return () => constants[word];
    return readPath(word.replace(/^options\./, ''));
  }

  const test = either();
  if (at < words.length) throw new Error(`The template test "${text}" cannot be read.`);
  return test;
}
