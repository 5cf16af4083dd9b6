/** People pause for less between two characters; in milliseconds. */
const pause = 1000;

let typedAt = Number.NEGATIVE_INFINITY;

const isField = (at: EventTarget | null) =>
  at instanceof HTMLElement && (at.isContentEditable || at.matches('input, textarea'));

/** Notes characters. What ends a text, such as Enter or a click, may be what asks for a box. */
function note(event: Event) {
  const isCharacter =
    event instanceof KeyboardEvent && event.key.length === 1 && !event.ctrlKey && !event.metaKey;
  typedAt = isCharacter && isField(event.target) ? performance.now() : Number.NEGATIVE_INFINITY;
}
for (const type of ['keydown', 'pointerdown']) globalThis.addEventListener?.(type, note, true);

/** Done when nobody is in the middle of a text, whose next key would answer a box that comes by itself. */
export async function untilNobodyTypes() {
  for (;;) {
    const left = typedAt + pause - performance.now();
    if (left <= 0) return;
    await new Promise((later) => setTimeout(later, left));
  }
}
