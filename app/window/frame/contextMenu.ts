import { type MenuEntry, openMenu } from './floatingMenu';

export type { MenuEntry } from './floatingMenu';

/**
 * Shows `entries` on a right click (or the menu key) inside `element`. A function is asked at each opening;
 * an entry's action, like that function, gets the element under the pointer.
 */
export function attachContextMenu(
  element: HTMLElement,
  entries: MenuEntry[] | ((target: HTMLElement) => MenuEntry[]),
) {
  element.addEventListener('contextmenu', (event) => {
    const target = event.target as HTMLElement;
    const list = typeof entries === 'function' ? entries(target) : entries;
    if (!list.length) return;
    event.preventDefault();
    event.stopPropagation();
    openMenu(list, target, { x: event.clientX, y: event.clientY });
  });
}
