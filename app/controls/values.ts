import { rString } from '../shared/rText';

/** What a control holds: a text, the names in a list, a tick, the active tab, or nothing. */
export type Value = string | string[] | boolean | ActiveTab | undefined;

export interface ActiveTab {
  index: number;
  group: string;
  r: string;
}

/**
 * Turns a control's value into R text. The rule's words (joined by anything) say how: "Enclosed", "UsePlus",
 * "RemoveSpaces", "Prefix", "CustomFormat", "CreateArray"; other words change nothing.
 */
export function transform(value: Value, rule = '', dataset = ''): string | undefined {
  if (typeof value === 'boolean') return value ? 'TRUE' : 'FALSE';
  if (typeof value !== 'string' && !Array.isArray(value)) return undefined;

  const joint = rule.includes('UsePlus') ? '+' : ',';
  const form = (item: string) => (rule.includes('Enclosed') ? rString(item, "'") : item);
  const written = valueForm(rule, dataset, joint);
  if (Array.isArray(value)) return value.map((item) => written(item, form(item))).join(joint);
  const text = rule.includes('RemoveSpaces') ? value.replace(/\s/g, '') : value;
  return written(text, form(text));
}

function valueForm(rule: string, dataset: string, joint: string): (item: string, form: string) => string {
  if (rule.includes('PrefixByDatasetName') || (rule.includes('Prefix') && !rule.includes('NoPrefix')))
    return (_, form) => `${dataset}$${form}`;
  if (rule.includes('CustomFormat')) return (_, form) => `${form} = ${dataset}$${form}`;
  if (rule.includes('CreateArray')) {
    const quoted = (item: string) => item.split(',').map((piece) => rString(piece, "'"));
    return (item) => `c(${quoted(item).join(joint)})`;
  }
  return (_, form) => form;
}

/** Puts a text that is not empty in the place of "%val%" in `wrapped`. */
export const wrap = (text: string | undefined, wrapped: string | undefined) =>
  text && wrapped ? wrapped.replace('%val%', () => text) : text;
