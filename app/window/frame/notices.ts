const shownFor = 5000;

let corner: HTMLElement | undefined;

function makeCorner(): HTMLElement {
  const made = document.createElement('div');
  made.id = 'notices';
  made.role = 'status';
  document.body.append(made);
  return made;
}

/** Shows a message that leaves by itself. */
export function showNotice(message: string) {
  corner ??= makeCorner();
  const notice = document.createElement('p');
  notice.textContent = message;
  corner.append(notice);
  setTimeout(() => notice.remove(), shownFor);
}
