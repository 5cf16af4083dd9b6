import { Popover } from 'bootstrap';
import { element, icon } from '../shell/page/element';
import { send } from '../window/host';
import { cleanMarkup } from '../window/markup/clean';
import { renderMarkdown } from '../window/markup/markdown';

export interface HelpRecord {
  /** Markup. */
  title: string;
  /** An R call such as "help(log, package=base)"; it gets a button of its own. */
  r_help?: string;
  /** Markup, or Markdown. */
  body: string;
  markdown?: boolean;
}

/** Gives a button the help of its dialog, which opens and closes with it; without help the button goes. */
export function attachHelp(button: HTMLElement, help: HelpRecord | undefined) {
  if (!help) {
    button.remove();
    return;
  }
  const popover = new Popover(button, {
    customClass: 'dialog-help',
    placement: 'right',
    container: 'body',
    trigger: 'click',
    html: true,
    // The cleaner has seen it.
    sanitize: false,
    title: () => header(button.id, help),
    content: () => element('div', {}, help.markdown ? renderMarkdown(help.body) : cleanMarkup(help.body)),
  });
  button.closest('.modal')?.addEventListener('hide.bs.modal', () => popover.hide());
  // The arrow keys scroll what has the keyboard.
  button.addEventListener('shown.bs.popover', () => {
    const text = document.querySelector<HTMLElement>('.dialog-help > .popover-body');
    text?.setAttribute('tabindex', '0');
    text?.focus();
  });
  button.addEventListener('hide.bs.popover', () => {
    if (document.activeElement?.closest('.dialog-help')) button.focus();
  });
}

function header(id: string, { title, r_help }: HelpRecord): HTMLElement {
  const made = element('div', {}, cleanMarkup(title));
  if (!r_help) return made;
  const button = element(
    'button',
    { type: 'button', className: 'icon-button', title: 'Help of R' },
    icon('ti-letter-r'),
  );
  button.id = id.replace(/Help$/, '_r_help');
  button.addEventListener('click', () => send('showRHelp', { cmd: r_help }));
  made.append(button);
  return made;
}
