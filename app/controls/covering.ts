/** Keeps mouse and keyboard from what the dialog lies over, and gives the keyboard back when it has gone. */
export function coverGrid(element: HTMLElement) {
  const covered = document.getElementById('grid');
  let before: Element | null = null;
  element.addEventListener('show.bs.modal', () => {
    before = document.activeElement;
    if (covered) covered.inert = true;
  });
  element.addEventListener('hidden.bs.modal', () => {
    if (covered) covered.inert = false;
    const at = document.activeElement;
    if (at === document.body || element.contains(at))
      (before as HTMLElement | null)?.focus({ preventScroll: true });
    endDoubleClick();
  });
}

/** Ignores the second click of a double click, which would press what stood behind the dialog. */
function endDoubleClick() {
  const rest = new AbortController();
  const ignore = (event: MouseEvent) => {
    if (event.detail < 2) return rest.abort();
    event.preventDefault();
    event.stopImmediatePropagation();
  };
  for (const part of ['mousedown', 'mouseup', 'click', 'dblclick'] as const)
    addEventListener(part, ignore, { capture: true, signal: rest.signal });
}
