import { type MenuItem, showMenuAt } from './menus';

/** Shows a menu on a right click, or the menu key, inside `element`: what `itemsFor` gives for what is under the pointer. */
export function attachContextMenu(element: HTMLElement, itemsFor: (target: HTMLElement) => MenuItem[]) {
  element.addEventListener('contextmenu', (event) => {
    const items = itemsFor(event.target as HTMLElement);
    if (!items.length) return;
    event.preventDefault();
    event.stopPropagation();
    const open = () => showMenuAt(items, event.clientX, event.clientY);
    // Some browsers ask before the button is let go, and then take its release for a click beside the menu.
    if (event.buttons) addEventListener('pointerup', () => setTimeout(open), { once: true });
    else open();
  });
}
