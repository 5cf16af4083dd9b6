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

const rowHeight = 28;

/**
 * A folder's entries with their headings. One entry is pointed at: the one that Enter chooses. Only the rows in
 * sight are in the page, so that a folder may hold thousands.
 */
export function folderList(watcher: Watcher) {
  const rows = element('div', { className: 'picker-rows' });
  const list = element('div', { className: 'picker-list', role: 'listbox', ariaLabel: 'Files' }, rows);
  const headings = element('div', { className: 'picker-row picker-headings' });
  let shown: FolderEntry[] = [];
  let at = -1;
  let first = 0;

  function draw() {
    first = Math.floor(list.scrollTop / rowHeight);
    const last = first + Math.ceil(list.clientHeight / rowHeight) + 1;
    rows.style.height = `${shown.length * rowHeight}px`;
    rows.style.paddingTop = `${first * rowHeight}px`;
    rows.replaceChildren(...shown.slice(first, last).map(row));
    mark();
  }
  function mark() {
    for (const [place, shownRow] of [...rows.children].entries())
      shownRow.ariaSelected = String(first + place === at);
  }
  list.addEventListener('scroll', draw);
  new ResizeObserver(draw).observe(list);

  list.addEventListener('mousedown', (event) => {
    // The keyboard stays in the name field.
    event.preventDefault();
    const clicked = [...rows.children].findIndex((shownRow) => shownRow.contains(event.target as Element));
    if (clicked < 0) return;
    point(first + clicked);
    const entry = shown[at];
    if (entry) watcher.point(entry);
  });
  list.addEventListener('dblclick', (event) => {
    const entry = shown[at];
    if (entry && event.target !== list) watcher.open(entry);
  });

  function point(place: number) {
    at = Math.min(place, shown.length - 1);
    const top = at * rowHeight;
    if (at >= 0) {
      list.scrollTop = Math.min(top, Math.max(list.scrollTop, top + rowHeight - list.clientHeight));
    }
    // Rows drawn anew under a pressed mouse button would never see the click.
    mark();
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
      list.dataset.empty = entries.length ? '' : empty;
      list.scrollTop = 0;
      draw();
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
    { className: 'picker-row', role: 'option' },
    element('span', { title: name }, icon(folder ? 'ti-folder' : 'ti-file'), name),
    element('span', {}, changed ? date.format(changed) : ''),
    element('span', {}, folder ? '' : sizeText(size)),
  );
}
