import * as kit from '../app/controls/classes';
import { type baseElement, shownControls } from '../app/controls/control';
import { destinationList } from '../app/controls/lists/destinationLists';
import { itemsOf, nameOf } from '../app/controls/lists/items';
import type { Given } from '../app/dialogs/base/cases';

/** The controls of a shown dialog that give the value `name`: one, or the buttons of a group. */
export function controlsFor(dialog: string, name: string): baseElement[] {
  const all = [...shownControls.values()].filter(({ config }) => config.id === dialog);
  const found = all.filter(({ options }) => options.no === name);
  if (found.length) return found;
  const names = new Set(all.map(({ options }) => options.no));
  throw new Error(`The dialog has no control "${name}", only ${[...names].join(', ')}.`);
}

/** The items of the source lists with these names. */
function offered({ config }: baseElement, names: string[]): HTMLElement[] {
  const sources = ['Vars', 'Datasets'].map((what) => document.getElementById(config.id + what));
  const items = sources.flatMap(itemsOf);
  return names.map((name) => {
    const item = items.find((one) => nameOf(one) === name);
    if (!item) throw new Error(`No source list offers "${name}", only ${items.map(nameOf).join(', ')}.`);
    return item;
  });
}

/** Fills in a control as a person would, or as a result gives it its setting back. */
export async function fillIn(control: baseElement, given: Given) {
  if (control instanceof kit.wrapControl) return wrapVariables(control, given as Wrapped);
  if (control instanceof destinationList) return control.take(offered(control, [given].flat() as string[]));
  if (control instanceof kit.repMeasuresCTRL) return measure(control, given as unknown as Measured);
  if (control instanceof kit.radioButton)
    return control.replay({ state: control.options.value === String(given) });
  if (control instanceof kit.comboBoxWithChilderen) {
    const [first, ...kids] = given as string[];
    return control.replay({ selected: [0], texts: [first], kid_selected: [0], kid_texts: kids });
  }
  if (control instanceof kit.comboBox) return control.replay({ selected: [0], texts: [given].flat() });
  if (control instanceof kit.tabsView)
    return control.replay({ state: control.tabs.findIndex(({ no }) => no === given) });
  if (control instanceof kit.switchCase) return control.replay(JSON.stringify(given));
  control.replay(typeof given === 'number' ? String(given) : given);
}

/** Variables by the function that wraps them; `counts` ticks the count, `names` is the text of names. */
type Wrapped = Record<string, string[] | string | boolean>;

async function wrapVariables(control: kit.wrapControl, given: Wrapped) {
  const part = (name: string) => document.getElementById(`${control.id}_${name}`) as HTMLInputElement;
  for (const [name, value] of Object.entries(given)) {
    if (typeof value === 'boolean') part('checkbox').checked = value;
    else if (typeof value === 'string') part('input').value = value;
    else {
      part('select').value = name;
      await control.take(offered(control, value));
    }
  }
}

interface Measured {
  factor: string;
  measure: string;
  columns: string[];
}

async function measure(control: kit.repMeasuresCTRL, { factor, measure: name, columns }: Measured) {
  control.replay(`<p id="_factorList"><i val="${columns.length}">${factor}</i></p>
    <p id="_measureList"><i>${name}</i></p>`);
  for (const list of control.made) await fillIn(list, columns);
}
