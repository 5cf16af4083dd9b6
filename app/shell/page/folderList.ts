import type { FolderEntry } from '../../shared/desktop';
import { element, icon } from './element';
import type { Order } from './pickerRules';

const columns: { by: Order['by']; title: string }[] = [
  { by: 'name', title: 'Name' },
  { by: 'changed', title: 'Changed' },
  { by: 'size', title: 'Size' },
];

const date = new Intl.DateTimeFormat(undefined, { dateStyle: 'medium', timeStyle: 'short' });

function sizeText(bytes: number): string {
  const step = Math.min(4, Math.floor(Math.log(Math.max(bytes, 1)) / Math.log(1000)));
  const amount = bytes / 1000 ** step;
  return `${amount.toFixed(step > 0 && amount < 10 ? 1 : 0)} ${['B', 'kB', 'MB', 'GB', 'TB'][step]}`;
}

interface Watcher {
  /** An entry was clicked. */
  point(entry: FolderEntry): void;
  /** An entry was clicked twice. */
  open(entry: FolderEntry): void;
  order(order: Order): void;
}

/** A folder's entries with their headings. One entry is pointed at: the one that Enter chooses. */
export function folderList(watcher: Watcher) {
  const list = element('div', {
    id: 'pickerList',
    className: 'picker-list',
    role: 'listbox',
    ariaLabel: 'Files',
  });
  const headings = element('div', { className: 'picker-row picker-headings' });
  let shown: FolderEntry[] = [];
  let at = -1;

  list.addEventListener('mousedown', (event) => {
    // The keyboard stays in the name field.
    event.preventDefault();
    const clicked = (event.target as Element).closest('.picker-row');
    if (!clicked) return;
    point([...list.children].indexOf(clicked));
    const entry = shown[at];
    if (entry) watcher.point(entry);
  });
  list.addEventListener('dblclick', () => {
    const entry = shown[at];
    if (entry) watcher.open(entry);
  });

  function point(place: number) {
    list.children[at]?.setAttribute('aria-selected', 'false');
    at = shown.length ? Math.max(-1, Math.min(place, shown.length - 1)) : -1;
    list.children[at]?.setAttribute('aria-selected', 'true');
    list.children[at]?.scrollIntoView({ block: 'nearest' });
  }

  function showHeadings(order: Order) {
    headings.replaceChildren(
      ...columns.map(({ by, title }) => {
        const chosen = by === order.by;
        const arrow = chosen ? [icon(order.falling ? 'ti-chevron-down' : 'ti-chevron-up')] : [];
        const button = element('button', { type: 'button', tabIndex: -1 }, title, ...arrow);
        // A name begins with A, a date and a size with the newest and the largest.
        button.onclick = () => watcher.order({ by, falling: chosen ? !order.falling : by !== 'name' });
        return button;
      }),
    );
  }

  return {
    view: element('div', { className: 'picker-files' }, headings, list),
    show(entries: FolderEntry[], order: Order, empty: string) {
      shown = entries;
      at = -1;
      showHeadings(order);
      list.replaceChildren(
        ...(entries.length ? entries.map(row) : [element('p', { className: 'empty' }, empty)]),
      );
      list.scrollTop = 0;
    },
    point,
    /** Points further down, or up, and gives the entry there. */
    move(step: number) {
      point(Math.max(0, at + step));
      return shown[at];
    },
    pointed: () => shown[at],
  };
}

function row({ name, folder, size, changed }: FolderEntry) {
  return element(
    'div',
    { className: 'picker-row', role: 'option', ariaSelected: 'false' },
    element('span', { title: name }, icon(folder ? 'ti-folder' : 'ti-file'), name),
    element('span', {}, changed ? date.format(changed) : ''),
    element('span', {}, folder ? '' : sizeText(size)),
  );
}
