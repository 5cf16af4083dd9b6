import { hasProgram } from './line';

/** Keeps what is in the page from the browser's own ways to lose it. */
export function keepPage() {
  // Closing the window comes back as a question of the program's own; a tab's browser asks by itself.
  addEventListener('beforeunload', (event) => {
    if (hasProgram()) event.preventDefault();
  });
  const holdKeys = (event: KeyboardEvent) => {
    const control = event.ctrlKey || event.metaKey;
    const leaves =
      event.key === 'F5' ||
      (control && ['r', 'w', 'n', 't', 's', 'o'].includes(event.key.toLowerCase())) ||
      (event.altKey && ['ArrowLeft', 'ArrowRight', 'Home'].includes(event.key));
    if (leaves) event.preventDefault();
  };
  addEventListener('keydown', holdKeys);
  // The frame around the page.
  if (parent !== window) parent.addEventListener('keydown', holdKeys);
  // The browser's menu offers to load the page again. Texts and pictures keep it, for copying.
  addEventListener('contextmenu', (event) => {
    const at = event.target as Element;
    const copies = at.closest('input, textarea, [contenteditable], img, a') || !getSelection()?.isCollapsed;
    if (!copies) event.preventDefault();
  });
}
