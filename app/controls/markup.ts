import { escapeMarkup } from '../window/markup/escape';

/** A text that is markup already. */
export class Markup {
  constructor(readonly text: string) {}

  toString() {
    return this.text;
  }
}

type Insert = string | number | boolean | undefined | Markup | Markup[];

/** Markup with values in it; only values that are markup themselves are not escaped, and `false` is nothing. */
export function html(parts: TemplateStringsArray, ...inserts: Insert[]): Markup {
  return new Markup(String.raw({ raw: parts }, ...inserts.map(write)));
}

function write(insert: Insert): string {
  if (insert === undefined || insert === false) return '';
  if (Array.isArray(insert)) return insert.join('');
  return insert instanceof Markup ? insert.text : escapeMarkup(String(insert));
}

/** The attributes that have a value; `true` writes the bare name. */
export function attributes(given: Record<string, string | number | boolean | undefined>): Markup {
  const written = Object.entries(given).flatMap(([name, value]) => {
    if (value === undefined || value === false) return [];
    return value === true ? name : `${name}="${escapeMarkup(String(value))}"`;
  });
  return new Markup(written.join(' '));
}
