/**
 * A long table comes in blocks of rows. Those after the first are laid out when the reader scrolls near them:
 * thousands of rows at once would hold the window up.
 */
export function continueLongTables(pane: HTMLElement) {
  const showNext = ({ target }: Event) => {
    if (!(target instanceof HTMLElement) || !target.matches('.long-table')) return;
    const { scrollTop, scrollHeight, clientHeight } = target;
    if (scrollHeight - scrollTop < 3 * clientHeight)
      target.querySelector('tbody:nth-of-type(n + 2):not(.reached)')?.classList.add('reached');
  };
  // Scrolling is heard on its way down only.
  pane.addEventListener('scroll', showNext, { capture: true, passive: true });
}
