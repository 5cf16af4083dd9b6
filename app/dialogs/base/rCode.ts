import { rString } from '../../shared/rText';

type Insert = string | number | boolean | string[];

const write = (insert: Insert) => {
  if (typeof insert === 'boolean') return insert ? 'TRUE' : 'FALSE';
  return Array.isArray(insert) ? insert.join(', ') : String(insert);
};

/**
 * R code as it shall stand, without the indentation of the TypeScript around it. Backslashes are R's own. A tick
 * is written TRUE or FALSE, names are joined by commas, and a line that holds only an empty text is left out.
 */
export function r(parts: TemplateStringsArray, ...inserts: Insert[]): string {
  const lines = parts.raw.join('\0').replaceAll('\\`', '`').split('\n');
  // The first line begins behind the tag.
  const depth = Math.min(...lines.slice(1).flatMap((line) => (line.trim() ? line.search(/\S/) : [])));
  const texts = inserts.map(write);
  let at = 0;
  const filled = lines.flatMap((line, row) => {
    const indent = /^\s*/.exec(line)?.[0].slice(row ? depth : 0) ?? '';
    const text = line
      .slice(row ? depth : 0)
      .replaceAll('\0', () => (texts[at++] ?? '').replace(/\n(?!\n)/g, `\n${indent}`));
    return line.includes('\0') && !text.trim() ? [] : text.trimEnd();
  });
  return filled.join('\n').replace(/^\n+|\n+$/g, '');
}

/**
 * A call with the arguments that hold something, in a line each when they are many; records give them names:
 * `rCall('aes', 'mpg', { color: cyl })`.
 */
export function rCall(name: string, ...given: (string | Record<string, Insert>)[]): string {
  const args = given
    .flatMap((one) =>
      typeof one === 'string'
        ? one
        : Object.entries(one).map(([key, value]) => value !== '' && `${key} = ${write(value)}`),
    )
    .filter(Boolean)
    .map(String);
  const line = `${name}(${args.join(', ')})`;
  if (line.length <= 90 && !line.includes('\n')) return line;
  return `${name}(\n  ${args.join(',\n').replaceAll('\n', '\n  ')})`;
}

/**
 * A function of R that the code hands over by its name. With its package, as people may have called an object of their own
 * `mean`: R looks past that only where a function is called.
 */
export const handedOver = (name: string) =>
  `${['median', 'sd', 'var'].includes(name) ? 'stats' : 'base'}::${name}`;

/** Joins the parts of a plot, those that there are, with plus signs. */
export const layered = (...parts: string[]) => parts.filter(Boolean).join(' +\n').replaceAll('\n', '\n  ');

/** The text when the condition holds, else nothing. */
export const when = (condition: unknown, text: string) => (condition ? text : '');

/** The arguments whose boxes are ticked; for functions that take all others as FALSE. */
export const ticked = (boxes: Record<string, boolean>): Record<string, boolean> =>
  Object.fromEntries(Object.entries(boxes).filter(([, isTicked]) => isTicked));

/** Texts as R writes them, with commas between. */
export const quoted = (texts: string[]) => texts.map((text) => rString(text)).join(', ');

/** The same as one value of R. */
export const vectorOf = (texts: string[]) => (texts.length === 1 ? quoted(texts) : `c(${quoted(texts)})`);

/** R text for some variables of a dataset. */
export const columnsOf = (dataset: string, names: string[]) => `${dataset}[${vectorOf(names)}]`;

/** What someone typed as a list, such as `good, "so, so", bad`. Quotes are needed only around commas. */
export const typedTexts = (list: string): string[] =>
  [...list.matchAll(/(?:^|,)\s*(?:(?:"([^"]*)"|'([^']*)')(?=\s*(?:,|$))|([^,]*))/g)]
    .map((found) => found[1] ?? found[2] ?? found[3]?.trim() ?? '')
    .filter(Boolean);

/** Numbers and ranges that someone typed, such as `1,4,7:12`, as R has them. */
export const typedVector = (list: string) =>
  list.includes(',') ? `c(${typedTexts(list).join(', ')})` : list.trim();
