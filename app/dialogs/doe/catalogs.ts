/** What the two dialogs share that browse catalogs of designs. */
import { CannotRun, checkbox, input, typedTexts } from '../base';
import { spinner } from './design';

/** A list to look for, or "all". */
export const selection = (label: string) =>
  input({ label, value: 'all', required: true, allow_spaces: true });

export const tick = (label: string) => checkbox({ label });

export const mostShown = () => spinner('Show maximum number of designs', 5, 1, 99);

/** Typed numbers as R writes them; nothing for all. */
export function numbers(typed: string): string {
  if (typed.trim() === 'all') return '';
  const items = typedTexts(typed);
  if (items.some((item) => !/^\d+(:\d+)?$/.test(item)))
    throw new CannotRun('Designs to look for', `Type numbers, with commas between, or "all". Not: ${typed}`);
  return items.length > 1 ? `c(${items.join(', ')})` : (items[0] ?? '');
}
