import type { Entry, Ribbon } from '../../shared/menu';
import { element, icon } from '../../shell/page/element';
import logo from '../frame/logo.svg';
import { attachMenu } from '../frame/menus';
import { makeStrip } from '../frame/strips';
import { send } from '../host';
import { type Actions, runAction } from './actions';
import { makeMovable } from './moving';
import { openDialog } from './openDialog';
import type { DialogSource, EntryGroup, RibbonItem } from './record';
import { renderMenuItems } from './renderMenuItems';

/** Builds the title bar and the ribbon into the page, in place of what was there; the chapter stays. */
export function buildRibbon({ menu, installed }: Ribbon, dialogs: DialogSource, actions: Actions) {
  const { tab = 'file' } = document.querySelector<HTMLElement>('#chapters > .active')?.dataset ?? {};
  dialogs.setInstalled(installed);
  const items = renderMenuItems(menu, dialogs.entryOf);
  const press = (entry: Entry) =>
    entry.modal ? openDialog(entry, dialogs.open) : runAction(entry.onclick ?? '', actions);

  const tabs = element(
    'div',
    { id: 'chapters', className: 'chapter-tabs', role: 'tablist', ariaLabel: 'Ribbon' },
    ...items.map(makeTab),
  );
  const pages = items.map((item) => makePage(item, press));
  const rows = [
    element('div', { className: 'title-bar' }, makeBrand(), strip(tabs)),
    element('div', { id: 'myTabContent' }, ...pages),
  ];
  for (const row of rows) row.addEventListener('keydown', changeRow);
  document.getElementById('mainnav')?.replaceChildren(...rows, makeWindowButtons());
  openChapter(tab);
}

/** Shows the page of the chapter with this `tab`. */
function openChapter(tab: string) {
  for (const button of document.querySelectorAll<HTMLElement>('#chapters > button')) {
    const chosen = button.dataset.tab === tab;
    button.classList.toggle('active', chosen);
    button.ariaSelected = String(chosen);
    if (chosen) button.scrollIntoView({ block: 'nearest', inline: 'nearest' });
  }
  for (const page of document.querySelectorAll<HTMLElement>('#myTabContent > div'))
    page.hidden = page.id !== tab;
}

/** Gives the keyboard to the chosen chapter's tab. */
export const focusRibbon = () => document.querySelector<HTMLElement>('#chapters > .active')?.focus();

/** Up and down, the keyboard goes between a chapter's tab and its commands. */
function changeRow(event: KeyboardEvent) {
  const at = event.target as HTMLElement;
  const isTab = at.matches('.chapter-tab');
  const next = isTab ? '.chapter:not([hidden]) .ribbon-button' : '.chapter-tab.active';
  if (event.key !== (isTab ? 'ArrowDown' : 'ArrowUp') || !at.matches('.chapter-tab, .ribbon-button')) return;
  event.preventDefault();
  if (isTab) openChapter(at.dataset.tab ?? '');
  document.querySelector<HTMLElement>(next)?.focus();
}

function strip(row: HTMLElement): HTMLElement {
  const around = element('div', { className: 'strip' }, row);
  makeStrip(row);
  return around;
}

function makeTab({ tab, name, icon: picture = '' }: RibbonItem): HTMLElement {
  const button = element(
    'button',
    { type: 'button', className: 'chapter-tab', role: 'tab' },
    name ?? icon(picture),
  );
  button.dataset.tab = tab;
  button.setAttribute('aria-controls', tab);
  button.addEventListener('click', () => openChapter(tab));
  return button;
}

function makePage(item: RibbonItem, press: (entry: Entry) => unknown): HTMLElement {
  const buttons = item.buttons.map((shown) => {
    const button = 'children' in shown ? makeGroup(shown, press) : makeButton(shown, press);
    button.dataset.key = shown.key;
    return button;
  });
  const row = element('div', {
    className: 'chapter-buttons',
    role: 'toolbar',
    ariaLabel: item.name ?? item.tab,
  });
  row.append(...buttons);
  makeMovable(row, item.tab);
  return element('div', { id: item.tab, className: 'chapter', role: 'tabpanel', hidden: true }, strip(row));
}

const ribbonButton = (shown: Entry | EntryGroup, className: string) =>
  element(
    'button',
    { type: 'button', className: 'ribbon-button' },
    icon(shown.icon),
    element('span', { className }, shown.name),
  );

function makeButton(entry: Entry, press: (entry: Entry) => unknown): HTMLElement {
  const button = ribbonButton(entry, '');
  markDialog(button, entry);
  // The second half of a double click asks for nothing new.
  button.addEventListener('click', ({ detail }) => detail < 2 && press(entry));
  return button;
}

function makeGroup(group: EntryGroup, press: (entry: Entry) => unknown): HTMLElement {
  const button = ribbonButton(group, 'drops-down');
  button.id = `${group.name}_menu_dropdown`;
  const around = element('div', {}, button);
  const items = group.children.map((entry) => ({
    label: entry.name,
    icon: entry.icon,
    action: () => press(entry),
  }));
  const menu = attachMenu(button, items);
  group.children.forEach((entry, at) => {
    markDialog(menu.children[at] as HTMLElement, entry);
  });
  return around;
}

/** Other parts of the window find the buttons of a dialog by its id. */
function markDialog(button: HTMLElement, { modal, modal_id }: Entry) {
  const id = modal ?? modal_id;
  if (id) button.dataset.modal = id;
}

const makeBrand = () =>
  element(
    'div',
    { className: 'brand' },
    element('img', { src: logo, alt: '' }),
    element('span', {}, 'Kivora Statistics'),
  );

function makeWindowButtons(): HTMLElement {
  const make = (id: string, picture: string, label: string, press: () => unknown) => {
    const button = element('button', { type: 'button', id, ariaLabel: label }, icon(picture));
    button.addEventListener('click', press);
    return button;
  };
  return element(
    'div',
    { className: 'window-buttons', role: 'toolbar', ariaLabel: 'Window' },
    make('mm-minimize', 'ti-minus', 'Minimise', () => send('minimiseWindow')),
    make('mm-maximize', 'ti-square', 'Maximise or restore', () => send('toggleMaximised')),
    make('mm-close', 'ti-x', 'Close', () => send('closeWindow')),
  );
}
