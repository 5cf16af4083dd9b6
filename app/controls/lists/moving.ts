import { shownControls, signal } from '../control';
import { attributes, html } from '../markup';
import { acceptDrops, drag, type Taker } from './dragging';
import { describe, homeOf, itemsOf, makeItem, nameOf } from './items';
import { arrangeFocus, selectByKey, selectElement, selectedItems } from './selection';

/** Lets a list's items be chosen and dragged, and takes what is dropped on it. */
export function wireList(list: HTMLElement, taker: Taker) {
  list.addEventListener('click', selectElement);
  list.addEventListener('keydown', selectByKey);
  list.addEventListener('dragstart', drag);
  acceptDrops(list, taker);
}

/** The button between the source lists and what they fill. */
export const arrowTo = (target: string, id: string) =>
  html`<button type="button" ${attributes({
    id,
    class: 'icon-button btn-arrows',
    'aria-controls': target,
    'aria-label': 'Move the selected items',
  })}><i class="ti ti-arrow-right"></i></button>`;

/** Lets an arrow move the selected items the way it points. */
export const wireArrow = (id: string) =>
  document.getElementById(id)?.addEventListener('click', (event) => {
    const back = (event.currentTarget as Element).classList.contains('back');
    (back ? moveToSrc : moveToDst)(event);
  });

const selectedBeside = (arrow: Element) => selectedItems(arrow.closest('.modal') ?? document.body);

/** A click on an arrow: gives the selected items to the control beside it. */
export function moveToDst({ currentTarget }: Event) {
  const arrow = currentTarget as Element;
  const selected = selectedBeside(arrow);
  if (selected.length) shownControls.get(arrow.getAttribute('aria-controls') ?? '')?.take(selected);
}

/** A click on an arrow: sends the selected items back to their source lists. */
export const moveToSrc = ({ currentTarget }: Event) => sendHome(selectedBeside(currentTarget as Element));

/** The variable or dataset that an item stands for, whatever it is wrapped in. */
const variableOf = (item: Element) => item.getAttribute('original') ?? nameOf(item);

const findIn = (list: Element, item: Element) =>
  itemsOf(list).find((other) => variableOf(other) === variableOf(item) && homeOf(other) === homeOf(item));

/**
 * Puts an item into a destination, as `change` makes it. The source list keeps it when it is one that hands
 * out copies; a list that already has the item stays as it is.
 */
export function putInto(list: HTMLElement, item: HTMLElement, change = describe) {
  const home = homeOf(item);
  const from = item.parentElement;
  if (!home || (from !== list && findIn(list, item))) return;
  const placed = makeItem(home.id, change(item));
  if (from !== home || home.getAttribute('act') === 'move') item.remove();
  list.append(placed);
  arrangeFocus(placed);
  for (const one of new Set([from, list])) if (one && one !== home) noteChange(one);
}

/** Sends items back to the lists they came from, each to its old place. */
export function sendHome(items: HTMLElement[]) {
  for (const item of items) {
    const home = homeOf(item);
    const from = item.parentElement;
    if (!home || !from || from === home) continue;
    item.remove();
    noteChange(from);
    arrangeFocus(findIn(home, item) ?? putBack(home, item));
  }
}

const changed = new Set<Element>();

/** Signals one change of a destination, however many items came and went. */
function noteChange(list: Element) {
  if (changed.has(list)) return;
  changed.add(list);
  queueMicrotask(() => {
    changed.delete(list);
    signal(list, 'change');
  });
}

function putBack(home: HTMLElement, item: HTMLElement): HTMLElement {
  const { original, aggregation, ...plain } = describe(item);
  const back = makeItem(home.id, { ...plain, name: original ?? plain.name });
  const next = itemsOf(home).find((other) => Number(other.getAttribute('place')) > plain.place);
  home.insertBefore(back, next ?? null);
  return back;
}
