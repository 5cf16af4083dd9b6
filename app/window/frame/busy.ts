let overlay: HTMLElement | undefined;

function makeOverlay(): HTMLElement {
  const made = document.createElement('div');
  made.id = 'busy';
  made.role = 'status';
  made.ariaLabel = 'Busy';
  made.innerHTML = '<span class="spinner"></span>';
  document.body.append(made);
  return made;
}

/** Covers the window until `hideBusyIndicator`. */
export function showBusyIndicator() {
  overlay ??= makeOverlay();
  overlay.classList.add('shown');
}

export function hideBusyIndicator() {
  overlay?.classList.remove('shown');
}
