/** What most tests ask: the hypothesis, its value, and how wide the interval is. */
import { inputSpinner, labelVar, radioButton } from '../base';
import type { Piece } from '../base/define';

const alternatives = ['two.sided', 'greater', 'less'];

/** The choice between "differs", "is greater" and "is less", in this order; its value, `gpbox2`, is as R has it. */
export const alternative = <const Key extends string>(heading: string, labels: Record<Key, string>) => {
  const buttons = Object.entries<string>(labels).map(([key, label], at) => [
    key,
    radioButton({ no: 'gpbox2', label, value: alternatives[at] as string, state: at ? '' : 'checked' }),
  ]);
  return {
    label1: labelVar({ label: heading, h: 6 }),
    ...(Object.fromEntries(buttons) as Record<Key, Piece<{ gpbox2: string }>>),
  };
};

export const nullValue = (label: string) =>
  inputSpinner({ label, min: -9999999, max: 9999999, step: 1, value: 0 });

/** How sure the interval is. Without a value, R takes its own, which is the same. */
export const confidence = (label: string) => inputSpinner({ label, min: 0, max: 1, step: 0.01, value: 0.95 });
