import { attachContextMenu } from '../frame/contextMenu';
import { send } from '../host';

/** Lets the buttons of a chapter be dragged to another place, or moved there by their menu. */
export function makeMovable(row: HTMLElement, tab: string) {
  let dragged: HTMLElement | undefined;
  const buttonAt = (target: EventTarget | null) =>
    [...row.children].find((button) => button.contains(target as Node)) as HTMLElement | undefined;
  const mark = (before?: HTMLElement) => {
    for (const button of row.children) button.classList.toggle('drop-before', button === before);
  };

  function move(button: HTMLElement, before?: Element | null) {
    if (before === button) return;
    row.insertBefore(button, before ?? null);
    const next = button.nextElementSibling as HTMLElement | null;
    void send('moveButton', { tab, key: button.dataset.key ?? '', before: next?.dataset.key });
  }

  for (const button of row.children) (button as HTMLElement).draggable = true;
  row.addEventListener('dragstart', ({ target }) => {
    dragged = buttonAt(target);
  });
  row.addEventListener('dragend', () => {
    dragged = undefined;
    mark();
  });
  // Only what came from this row is taken.
  row.addEventListener('dragover', (event) => {
    if (!dragged) return;
    event.preventDefault();
    mark(buttonAt(event.target));
  });
  row.addEventListener('drop', (event) => {
    if (!dragged) return;
    event.preventDefault();
    move(dragged, buttonAt(event.target));
  });

  attachContextMenu(row, (target) => {
    const button = buttonAt(target);
    if (!button) return [];
    const { previousElementSibling: left, nextElementSibling: right } = button;
    return [
      {
        label: 'Move Left',
        icon: 'ti-arrow-left',
        disabled: !left,
        action: () => move(button, left),
      },
      {
        label: 'Move Right',
        icon: 'ti-arrow-right',
        disabled: !right,
        action: () => move(button, right?.nextElementSibling),
      },
    ];
  });
}
