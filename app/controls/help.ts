import { element, icon } from '../shell/page/element';
import { onClose } from '../window/frame/dialogs';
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

/** Gives a button the help of its dialog, which lies beside that until either is closed; without help the button goes. */
export function attachHelp(dialog: HTMLDialogElement, button: HTMLElement, help: HelpRecord | undefined) {
  if (!help) {
    button.remove();
    return;
  }
  let page: HTMLDialogElement | undefined;
  button.addEventListener('click', () => {
    page ??= makePage(button.id, help);
    if (!page.isConnected) dialog.append(page);
    if (page.open) page.close();
    else page.show();
  });
  onClose(dialog, () => page?.close());
}

function makePage(id: string, help: HelpRecord): HTMLDialogElement {
  const text = help.markdown ? renderMarkdown(help.body) : cleanMarkup(help.body);
  // The arrow keys scroll what has the keyboard.
  const body = element('div', { className: 'popover-body', tabIndex: 0, autofocus: true }, text);
  return element(
    'dialog',
    { className: 'popover dialog-help', closedBy: 'closerequest', ariaLabel: 'Help' },
    header(id, help),
    body,
  );
}

function header(id: string, { title, r_help }: HelpRecord): HTMLElement {
  const made = element('div', { className: 'popover-header' }, element('span', {}, cleanMarkup(title)));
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
