const overlay = () => document.getElementById('busy');

/** Covers the window until `hideBusyIndicator`. */
export function showBusyIndicator() {
  // The program's name stands there at the start only.
  overlay()?.classList.remove('splash');
  overlay()?.classList.add('shown');
}

export function hideBusyIndicator() {
  overlay()?.classList.remove('shown');
}
