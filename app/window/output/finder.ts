import { element, icon } from '../../shell/page/element';
import { watchReader } from './follow';
import { blocksBelow, continueTo } from './longTables';
import { activePane } from './tabs';
import './finder.css';

declare global {
  interface Window {
    /** Selects the next place of a text behind the selection, or the last one in front of it. */
    find(text: string, matchCase: boolean, backwards: boolean): boolean;
  }
}

/** Finds text in the results. The browser's own bar for that would have the keyboard, and do as browsers do. */
export function makeFinder(): HTMLElement {
  const field = element('input', { type: 'search', placeholder: 'Find in the results' });
  const answer = element('span', { role: 'status' });
  const bar = element(
    'search',
    { id: 'finder', className: 'field', hidden: true },
    field,
    answer,
    button('ti-chevron-up', 'Previous', () => findNext(true)),
    button('ti-chevron-down', 'Next', () => findNext()),
    button('ti-x', 'Close', close),
  );
  let found: Range | undefined;
  let before: HTMLElement | null;

  function mark(place?: Range) {
    found = place;
    CSS.highlights.set('found', new Highlight(...(place ? [place] : [])));
  }

  /** Goes on from the last place, and round at the end of the results. */
  function findNext(backwards = false) {
    const pane = activePane();
    const selection = getSelection();
    if (!pane || !selection) return;
    const { value, selectionStart, selectionEnd } = field;
    const edge = new Range();
    edge.selectNodeContents(pane);
    edge.collapse(!backwards);
    const isFoundFrom = (start: Range): boolean => {
      selection.removeAllRanges();
      selection.addRange(start);
      const isFound = window.find(value, false, backwards) && pane.contains(selection.anchorNode);
      const ends = [start, isFound ? selection.getRangeAt(0) : undefined];
      const [from, to] = backwards ? ends.reverse() : ends;
      // The browser passes over what is not laid out.
      const passed = blocksBelow(pane).filter(
        (block) => (from?.comparePoint(block, 0) ?? 1) > 0 && (to?.comparePoint(block, 0) ?? -1) < 0,
      );
      const holds = (block: Element) => block.textContent.toLowerCase().includes(value.toLowerCase());
      const next = backwards ? passed.findLast(holds) : passed.find(holds);
      if (!next) return isFound;
      continueTo(next);
      return isFoundFrom(start);
    };
    const isFound = [found ?? edge, edge].some(isFoundFrom);
    mark(isFound ? selection.getRangeAt(0).cloneRange() : undefined);
    if (found) scrollTo(found);
    answer.textContent = isFound || !value ? '' : 'Not found';
    // The person goes on typing here; a place in an editor has taken the keyboard along.
    field.focus();
    field.setSelectionRange(selectionStart, selectionEnd);
  }

  /** Leaves the keyboard at the result with its text selected, or else where it was before. */
  function close() {
    bar.hidden = true;
    const place = found;
    mark();
    const result = place?.startContainer.parentElement?.closest<HTMLElement>('[tabindex]');
    (result ?? before)?.focus({ preventScroll: true });
    if (!place) return;
    getSelection()?.removeAllRanges();
    getSelection()?.addRange(place);
  }

  field.addEventListener('input', () => {
    // With one more letter it may still be the same place.
    found?.collapse(true);
    findNext();
  });
  bar.addEventListener('keydown', (event) => {
    if (event.key === 'Escape') close();
    else if (event.key === 'Enter' && event.target === field) findNext(event.shiftKey);
    else return;
    event.preventDefault();
  });
  // An editor that has the keyboard looks through its own text.
  document.addEventListener('keydown', (event) => {
    const { key, ctrlKey, metaKey, defaultPrevented } = event;
    if (key !== 'f' || !(ctrlKey || metaKey) || defaultPrevented || document.querySelector('dialog:modal'))
      return;
    event.preventDefault();
    if (bar.hidden) before = document.activeElement as HTMLElement;
    bar.hidden = false;
    field.select();
  });
  watchReader(bar);
  return bar;
}

/** Scrolls a place into view in each pane that it is in, from the smallest to the largest. */
function scrollTo(place: Range) {
  for (let pane = place.startContainer.parentElement; pane; pane = pane.parentElement) {
    const [at, box] = [place.getBoundingClientRect(), pane.getBoundingClientRect()];
    if (at.top < box.top || at.bottom > box.bottom) pane.scrollTop += at.top - box.top - box.height / 3;
    if (at.left < box.left || at.right > box.right) pane.scrollLeft += at.left - box.left - box.width / 3;
  }
}

function button(picture: string, label: string, press: () => void) {
  const made = element(
    'button',
    { type: 'button', className: 'icon-button', ariaLabel: label },
    icon(picture),
  );
  made.addEventListener('click', press);
  return made;
}
