type State = Record<string, unknown>;

/** The state in which a dialog has made a result group, for as long as that is there. */
const states = new WeakMap<Element, State>();

export function keepState(groupId: string, state: State) {
  const group = document.getElementById(groupId);
  if (group) states.set(group, state);
}

export function stateOf(groupId: string): State {
  const group = document.getElementById(groupId);
  return (group && states.get(group)) ?? {};
}

/** Lets the dialogs that worked on the dataset `from` open again with `to`. */
export function followDataset(from: string, to: string) {
  for (const group of document.querySelectorAll('.outputGroup')) {
    const { dialog } = Object(states.get(group));
    if (dialog?.dataset !== from) continue;
    dialog.dataset = to;
    group.dispatchEvent(new Event('change', { bubbles: true }));
  }
}
