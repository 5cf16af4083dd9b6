import { openDialog } from '../../shell/page/boxes';
import { element } from '../../shell/page/element';

interface FormBox {
  id: string;
  title: string;
  /** Kept by the caller, so that it can come back as it was left. A submit button in it ends the box. */
  content: HTMLElement;
  /** The text of the button that agrees, if the content has none of its own. */
  agree?: string;
  /** The text of the button that ends it without a value. */
  cancel?: string;
  disabled?: boolean;
}

/** Shows a form in front of the window. Gives the value of the button that ended it, or null when cancelled. */
export function askInBox({
  id,
  title,
  content,
  agree,
  cancel = 'Cancel',
  disabled = false,
}: FormBox): Promise<string | null> {
  const ending = element('button', { type: 'button', id: `${id}CancelBtn`, className: 'button' }, cancel);
  const buttons = element('div', { className: 'box-buttons' }, ending);
  if (agree) {
    const properties = { id: `${id}OkBtn`, className: 'button primary', value: 'agreed', disabled };
    buttons.append(element('button', properties, agree));
  }
  content.classList.add('form-content');
  // Else the keyboard may begin at a text to scroll, where Enter does nothing.
  content.querySelector<HTMLElement>('input, select, textarea, button')?.setAttribute('autofocus', '');
  const form = element('form', { method: 'dialog' }, element('h2', {}, title), content, buttons);
  const box = element('dialog', { id, className: 'box form-box', ariaLabel: title }, form);
  ending.addEventListener('click', () => box.close());
  return new Promise((ended) => {
    openDialog(box, () => ended(box.returnValue || null));
  });
}

/** The content of a box from markup of our own. */
export function makeContent(markup: string): HTMLElement {
  const content = document.createElement('div');
  content.innerHTML = markup;
  return content;
}
