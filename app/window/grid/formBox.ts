export interface FormBox {
  id: string;
  title: string;
  /** Kept by the caller, so that it can come back as it was left. A submit button in it ends the box. */
  content: HTMLElement;
  /** The text of the button that agrees, if the content has none of its own. */
  agree?: string;
  disabled?: boolean;
}

/** Shows a form in front of the window. Gives the value of the button that ended it, or null when cancelled. */
export function askInBox({ id, title, content, agree, disabled = false }: FormBox): Promise<string | null> {
  const box = document.createElement('dialog');
  box.id = id;
  box.className = 'form-box card';
  box.innerHTML = `
    <form method="dialog">
      <header class="card-header"><h3></h3></header>
      <footer>
        <button type="button" class="button" id="${id}CancelBtn">Cancel</button>
      </footer>
    </form>`;
  const part = <Part extends HTMLElement>(selector: string) => box.querySelector(selector) as Part;
  part('h3').textContent = title;
  content.classList.add('card-body');
  part('footer').before(content);
  part('footer > button').addEventListener('click', () => box.close());
  if (agree) {
    const button = document.createElement('button');
    button.id = `${id}OkBtn`;
    button.className = 'button primary';
    button.value = 'agreed';
    button.textContent = agree;
    button.disabled = disabled;
    part('footer').append(button);
  }
  document.body.append(box);
  box.showModal();
  return new Promise((ended) =>
    box.addEventListener('close', () => {
      box.remove();
      ended(box.returnValue || null);
    }),
  );
}

/** The content of a box from markup of our own. */
export function makeContent(markup: string): HTMLElement {
  const content = document.createElement('div');
  content.innerHTML = markup;
  return content;
}
