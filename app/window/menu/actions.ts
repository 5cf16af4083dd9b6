type Argument = string | number | boolean | null;

/** The functions of the page that a ribbon button may name. */
export type Actions = Record<string, (...given: never[]) => unknown>;

const call = /^\s*([\w$]+)\s*\((.*)\)\s*;?\s*$/s;
const argument =
  /\s*(?:'((?:[^'\\]|\\.)*)'|"((?:[^"\\]|\\.)*)"|(true|false|null|-?\d+(?:\.\d+)?))\s*(?:,|$)/sy;

/** Reads a call of one function with plain values, such as `open('a.csv', true)`; anything else is none. */
export function readAction(text: string): { name: string; given: Argument[] } | undefined {
  const [, name, inside] = call.exec(text) ?? [];
  if (name === undefined || inside === undefined) return undefined;
  const given: Argument[] = [];
  argument.lastIndex = 0;
  while (argument.lastIndex < inside.trimEnd().length) {
    const found = argument.exec(inside);
    if (!found) return undefined;
    const quoted = found[1] ?? found[2];
    given.push(quoted === undefined ? JSON.parse(found[3] as string) : quoted.replace(/\\(.)/gs, '$1'));
  }
  return { name, given };
}

/** Does what a button's `onclick` text says: one call of a function in `actions`, never code. */
export function runAction(text: string, actions: Actions) {
  const action = readAction(text);
  const run = action && Object.hasOwn(actions, action.name) ? actions[action.name] : undefined;
  if (!action || !run) throw new Error(`This button names nothing that the window can do: ${text}`);
  return run(...(action.given as never[]));
}
