import type { WorkTab } from '../../shared/work';
import { showErrorBox } from '../../shell/page/boxes';
import { element } from '../../shell/page/element';
import { freshToken } from '../frame/ids';
import { tellUsage } from '../outputUsage';
import { mayRemove } from './unsaved';

const panes = () => document.getElementById('outputTabs') as HTMLElement;
const strip = () => document.getElementById('outputTabSwitcher') as HTMLElement;

export const activePane = () => panes().querySelector(':scope > .active');

/** The token of the active output tab; nothing before the first one is made. */
export function getActiveTab(): string | undefined {
  return activePane()?.getAttribute('window_id') ?? undefined;
}

export const paneOf = (token: string) => document.getElementById(`output_div_${token}`);

export function activate(token: string) {
  for (const pane of panes().children) pane.classList.toggle('active', pane.id === `output_div_${token}`);
  for (const tab of strip().children) {
    const chosen = tab.id === `output_li_${token}`;
    tab.classList.toggle('active', chosen);
    tab.ariaSelected = `${chosen}`;
    if (chosen) tab.scrollIntoView({ block: 'nearest', inline: 'nearest', behavior: 'smooth' });
  }
}

/** The next name that no tab has. */
function nextName(): string {
  const numbers = [...strip().children].map((tab) =>
    Number(/^Output (\d+)$/.exec(tab.textContent)?.[1] ?? 0),
  );
  return `Output ${Math.max(0, ...numbers) + 1}`;
}

/** Makes an output tab, shows it and gives its token. */
export function newOutputWindow(name = nextName()): string {
  tellUsage('tab_new');
  const token = freshToken();
  const tab = element('button', { type: 'button', className: 'tab', role: 'tab' }, name);
  tab.id = `output_li_${token}`;
  tab.addEventListener('click', () => activate(token));
  strip().append(tab);

  const pane = element('div', { id: `output_div_${token}`, className: 'outputContent', role: 'tabpanel' });
  pane.setAttribute('window_id', token);
  pane.setAttribute('parentli', tab.id);
  panes().prepend(pane);

  activate(token);
  return token;
}

/** The tabs from left to right, as the host keeps them. */
export const outputTabs = (): WorkTab[] =>
  [...strip().children].map((tab) => {
    const groups = panes().querySelectorAll(`:scope > [parentli="${tab.id}"] > *`);
    return {
      name: tab.textContent,
      active: tab.matches('.active'),
      ids: [...groups].map(({ id }) => id),
    };
  });

/** Closes the active tab with its results; the newest of the others takes its place. */
export async function closeOutputWindow() {
  const pane = activePane();
  if (!pane) return;
  if (panes().childElementCount === 1) {
    await showErrorBox('Unable to close', 'At least one output tab should be opened');
    return;
  }
  if (!(await mayRemove(pane))) return;
  document.getElementById(pane.getAttribute('parentli') ?? '')?.remove();
  pane.remove();
  activate(panes().firstElementChild?.getAttribute('window_id') ?? '');
}

/** Removes every result group of the active tab. */
export async function clearOutput() {
  const pane = activePane();
  if (pane && (await mayRemove(pane))) pane.replaceChildren();
}
