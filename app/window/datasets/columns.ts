import type { ColumnProperties } from '../../shared/backend';

export const nameOf = (column: ColumnProperties): string => column.Name[0] ?? '';

export const columnOf = (columns: ColumnProperties[], name: string | undefined) =>
  columns.find((column) => nameOf(column) === name);

export const isFactor = (column: ColumnProperties): boolean => column.ColClass.includes('factor');

/** All that can be typed into a factor. */
export const answersTo = ({ Levels = [], Labels = [] }: ColumnProperties) => [
  ...new Set([...Levels, ...Labels]),
];

/** How R shows a missing value of the variable. */
export const missingText = (column: ColumnProperties): string =>
  isFactor(column) || column.ColClass.includes('character') ? '<NA>' : 'NA';

export const sameTexts = (before: string[], after: string[]): boolean =>
  before.length === after.length && before.every((text, index) => text === after[index]);

/** By the most specific R class: the kind it is shown as, and its icon. */
const kinds: Record<string, [kind: string, icon: string]> = {
  ordered: ['ordered', 'ti-sort-ascending-small-big'],
  factor: ['factor', 'ti-triangle-square-circle'],
  character: ['character', 'ti-letter-case'],
  numeric: ['numeric', 'ti-ruler-2'],
  integer: ['numeric', 'ti-ruler-2'],
  POSIXct: ['POSIXct', 'ti-calendar'],
  Date: ['POSIXct', 'ti-calendar'],
  logical: ['logical', 'ti-toggle-left'],
  hms: ['other', 'ti-clock'],
  ts: ['ts', 'ti-clock'],
};

/** The sign that tells number, factor, ordered factor, text, date and logical apart. */
export function classIcon(column: ColumnProperties): HTMLElement {
  const [kind, icon] = kinds[column.ColClass[0] ?? ''] ?? ['other', 'ti-question-mark'];
  const sign = document.createElement('i');
  sign.className = `ti ${icon}`;
  sign.setAttribute('kv-col-class', kind);
  sign.title = column.ColClass.join(', ');
  sign.ariaHidden = 'true';
  return sign;
}
