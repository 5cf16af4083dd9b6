/**
 * A long table comes in blocks of rows. Those after the first are laid out when the reader scrolls near them:
 * thousands of rows at once would hold the window up.
 */
export function continueLongTables(pane: HTMLElement) {
  const showNext = ({ target }: Event) => {
    if (!(target instanceof HTMLElement) || !target.matches('.long-table')) return;
    const { scrollTop, scrollHeight, clientHeight } = target;
    if (scrollHeight - scrollTop < 3 * clientHeight) blocksBelow(target)[0]?.classList.add('reached');
  };
  // Scrolling is heard on its way down only.
  pane.addEventListener('scroll', showNext, { capture: true, passive: true });
}

/** The blocks in a place that are not laid out yet. */
export const blocksBelow = (place: Element) => [
  ...place.querySelectorAll('.long-table > table > tbody:nth-of-type(n + 2):not(.reached)'),
];

/** Lays out a table as far down as to one of its blocks. */
export function continueTo(block: Element) {
  for (let above: Element | null = block; above; above = above.previousElementSibling)
    above.classList.add('reached');
}
