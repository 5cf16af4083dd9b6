import { element } from '../../shell/page/element';

const delay = 500;
const named = '.icon-button, .enable-tooltip';

/** Says what a button is for while mouse or keyboard rest on it. Buttons that come into the page later count too. */
export function watchTooltips() {
  const tip = element('div', { className: 'tip', popover: 'manual', ariaHidden: 'true' });
  document.body.append(tip);
  let waiting = 0;

  const hide = () => {
    clearTimeout(waiting);
    tip.hidePopover();
  };
  const show = (source: HTMLElement) => {
    const text = textOf(source);
    if (!text || !source.isConnected) return;
    tip.textContent = text;
    tip.showPopover({ source });
  };
  const rest = (target: HTMLElement) => {
    hide();
    const source = target.closest<HTMLElement>(named);
    if (source) waiting = window.setTimeout(() => show(source), delay);
  };
  document.addEventListener('mouseover', ({ target }) => rest(target as HTMLElement));
  document.addEventListener('pointerdown', hide, true);
  document.addEventListener('keydown', hide, true);
  document.addEventListener('focusin', ({ target }) => {
    if ((target as HTMLElement).matches(':focus-visible')) rest(target as HTMLElement);
  });
}

/** The browser would show a title a second time. */
function textOf(source: HTMLElement): string | null {
  if (source.title) {
    source.ariaLabel ??= source.title;
    source.title = '';
  }
  return source.ariaLabel;
}
