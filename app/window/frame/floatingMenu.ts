export interface MenuEntry {
  label: string;
  /** An icon class, such as "ti-trash". */
  icon?: string;
  disabled?: boolean;
  action(target: HTMLElement): unknown;
}

/** Opens a menu at a point of the window and gives the keyboard to it. It closes when it is left. */
export function openMenu(entries: MenuEntry[], target: HTMLElement, point: { x: number; y: number }) {
  const menu = document.createElement('div');
  menu.className = 'menu';
  menu.role = 'menu';
  menu.popover = 'auto';
  const choose = (entry: MenuEntry) => {
    menu.hidePopover();
    entry.action(target);
  };
  menu.append(...entries.map((entry) => makeItem(entry, () => choose(entry))));

  const cameFrom = document.activeElement as HTMLElement | null;
  menu.addEventListener('toggle', (event) => {
    if ((event as ToggleEvent).newState !== 'closed') return;
    if (menu.contains(document.activeElement)) cameFrom?.focus({ preventScroll: true });
    menu.remove();
  });
  menu.addEventListener('keydown', (event) => moveFocus(menu, event));

  document.body.append(menu);
  menu.showPopover();
  menu.style.left = `${Math.max(4, Math.min(point.x, innerWidth - menu.offsetWidth - 4))}px`;
  menu.style.top = `${Math.max(4, Math.min(point.y, innerHeight - menu.offsetHeight - 4))}px`;
  menu.querySelector<HTMLElement>('.menu-item:enabled')?.focus();
}

function makeItem(entry: MenuEntry, choose: () => void): HTMLElement {
  const item = document.createElement('button');
  item.type = 'button';
  item.className = 'menu-item';
  item.role = 'menuitem';
  item.disabled = !!entry.disabled;
  const icon = document.createElement('i');
  icon.className = `ti ${entry.icon ?? ''}`;
  item.append(icon, entry.label);
  item.addEventListener('click', choose);
  return item;
}

function moveFocus(menu: HTMLElement, event: KeyboardEvent) {
  const items = [...menu.querySelectorAll<HTMLElement>('.menu-item:enabled')];
  const at = items.indexOf(document.activeElement as HTMLElement);
  const next = { ArrowDown: at + 1, ArrowUp: at - 1, Home: 0, End: -1 }[event.key];
  if (next === undefined) return;
  event.preventDefault();
  items.at(next % items.length)?.focus();
}
