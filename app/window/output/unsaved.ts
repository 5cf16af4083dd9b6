import { showBox } from '../../shell/page/boxes';

/** Results that a file holds. */
const saved = new WeakSet<Element>();

const resultsIn = (place: Element) => [
  // What R said of edits, or of itself, is no loss.
  ...place.querySelectorAll(
    ':not(.edits) > .output-row > .results > :not(h3, .echo, .message, .warning, .error, .busy-spinner)',
  ),
];

/** Notes that a file holds all results in a place. */
export function noteSaved(place: Element) {
  for (const result of resultsIn(place)) saved.add(result);
}

/** Asks before results go that no file holds. */
export async function mayRemove(place: Element): Promise<boolean> {
  const lost = resultsIn(place).filter((result) => !saved.has(result)).length;
  if (!lost) return true;
  const message =
    lost === 1
      ? 'This result is in no file and would be lost.'
      : `${lost} of these results are in no file and would be lost. Export Output saves them.`;
  const { button } = await showBox({ kind: 'warning', message, buttons: ['Remove', 'Keep'] });
  return button === 'Remove';
}
