import { selectedItems } from './selection';

let dragged: HTMLElement[] = [];

/** Begins to drag an item, with the selected ones of its list. */
export function drag(event: DragEvent) {
  const item = (event.target as Element).closest<HTMLElement>('.list-item');
  if (!item) return;
  const selected = selectedItems(item.closest('.list') as HTMLElement);
  dragged = selected.includes(item) ? selected : [...selected, item];
  item.addEventListener('dragend', () => (dragged = []), { once: true });
  event.dataTransfer?.setData('text/plain', dragged.map((one) => one.textContent).join(', '));
}

/** Lets any drag of items end here. */
export function allowDrop(event: DragEvent) {
  if (dragged.length) event.preventDefault();
}

/** Whatever has a use for items. */
export interface Taker {
  take(items: HTMLElement[], event?: DragEvent): void;
}

/** Gives the items that are dropped on an element to `taker`. */
export function acceptDrops(element: HTMLElement, taker: Taker) {
  const highlight = (on: boolean) => element.classList.toggle('drop-here', on && dragged.length > 0);
  element.addEventListener('dragover', (event) => {
    allowDrop(event);
    highlight(true);
  });
  element.addEventListener('dragleave', () => highlight(false));
  const drop = (event: DragEvent) => {
    highlight(false);
    if (!dragged.length) return;
    event.preventDefault();
    event.stopPropagation();
    taker.take(dragged, event);
  };
  // Before a code editor inside the element would insert the dragged text itself.
  element.addEventListener('drop', drop, { capture: true });
}
