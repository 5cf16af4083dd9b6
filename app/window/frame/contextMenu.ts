import { showMenuAt } from './menus';

export interface ContextEntry {
  label: string;
  /** An icon class, such as "ti-trash". */
  icon?: string;
  disabled?: boolean;
  /** Begins a group, with a line above it. */
  begins?: boolean;
  action(target: HTMLElement): unknown;
}

/**
 * Shows `entries` on a right click, or the menu key, inside `element`. A function is asked at each opening;
 * it gets the element under the pointer, and so does the chosen action.
 */
export function attachContextMenu(
  element: HTMLElement,
  entries: ContextEntry[] | ((target: HTMLElement) => ContextEntry[]),
) {
  element.addEventListener('contextmenu', (event) => {
    const target = event.target as HTMLElement;
    const list = typeof entries === 'function' ? entries(target) : entries;
    if (!list.length) return;
    event.preventDefault();
    event.stopPropagation();
    const items = list.map((entry) => ({ ...entry, action: () => entry.action(target) }));
    const open = () => showMenuAt(items, event.clientX, event.clientY);
    // Some browsers ask before the button is let go, and then take its release for a click beside the menu.
    if (event.buttons) addEventListener('pointerup', () => setTimeout(open), { once: true });
    else open();
  });
}
