import type { Entry, Ribbon } from '../../shared/menu';
import { element, icon } from '../../shell/page/element';
import { onClose, showDialog } from '../frame/dialogs';
import { send } from '../host';
import { openDialog } from '../menu/openDialog';
import type { DialogSource } from '../menu/record';
import { findDialogs, makeCard } from './cards';
import { dialogChanges } from './changes';
import { help } from './help';
import { makeRepositories, makeUpload } from './manage';
import { type Shown, shownDialogs } from './shown';

const manage = 'Manage Dialogs';
/** Shorter texts are looked for with Enter only. */
const searchFrom = 3;

/** The Dialog Marketplace: every dialog by chapter, and where more of them come from. */
export function makePanel(dialogs: DialogSource, showRibbon: (ribbon: Ribbon) => unknown) {
  const search = element('input', {
    type: 'search',
    id: 'seachDialog',
    placeholder: 'Search for dialog',
    ariaLabel: 'Search for dialog',
  });
  const chapters = element('nav', { className: 'market-chapters', ariaLabel: 'Chapters' });
  const content = element('div', { className: 'market-content' });
  const page = makePage(search, chapters, content);

  let chosen = manage;
  let shown: Shown[] = [];
  let pane = () => [] as Node[];

  async function changed(ribbon: Ribbon) {
    showRibbon(ribbon);
    await refresh();
  }
  const changes = dialogChanges(dialogs, changed);
  const open = (entry: Entry) => {
    page.close();
    return openDialog(entry, dialogs.open);
  };
  const cards = (which: Shown[]) =>
    element('div', { className: 'market-cards' }, ...which.map((one) => makeCard(one, changes, open)));

  async function refresh() {
    const marketplace = await send('readMarketplace');
    shown = shownDialogs(marketplace.shelves, dialogs);
    const services = {
      refresh,
      changed,
      async reloadFrom(repo: string) {
        for (const one of shown) if (one.installed && one.from === repo) await changes.reload(one);
      },
      showEnd(name: string) {
        choose(name);
        content.scrollTop = content.scrollHeight;
      },
      taken: () => [...dialogs.paths().keys(), ...shown.flatMap(({ entry }) => entry.modal ?? [])],
    };
    pane = () => [makeUpload(marketplace, services), makeRepositories(marketplace, services)];
    const names = marketplace.shelves.map(({ name }) => name);
    chapters.replaceChildren(...[manage, ...names].map(makePill));
    draw();
  }

  function makePill(name: string) {
    const count = shown.filter(({ chapter }) => chapter.name === name).length;
    const pill = element('button', { type: 'button', className: 'list-item' }, name);
    if (name !== manage) pill.append(element('span', {}, `${count}`));
    pill.dataset.chapter = name;
    pill.addEventListener('click', () => choose(name));
    return pill;
  }

  function choose(name: string) {
    chosen = name;
    search.value = '';
    draw();
    content.scrollTop = 0;
  }

  function draw(wanted = search.value.length < searchFrom ? '' : search.value) {
    const text = wanted.trim();
    for (const pill of chapters.children as HTMLCollectionOf<HTMLElement>)
      pill.classList.toggle('active', !text && pill.dataset.chapter === chosen);
    if (text) {
      const found = cards(findDialogs(shown, text));
      found.classList.add('found');
      content.replaceChildren(element('h2', {}, `${found.childElementCount} found`), found);
    } else if (chosen === manage) {
      const ofOthers = shown.filter(({ from }) => from !== undefined);
      content.replaceChildren(element('h2', {}, manage), ...pane(), cards(ofOthers));
    } else {
      const here = shown.filter(({ chapter }) => chapter.name === chosen);
      content.replaceChildren(element('h2', {}, chosen), cards(here));
    }
  }

  search.addEventListener('input', () => draw());
  search.addEventListener('keydown', ({ key }) => key === 'Enter' && draw(search.value));
  onClose(page, () => choose(manage));

  return {
    async show() {
      void send('usageEvent', { category: 'dialog', action: 'show', title: 'marketplace' });
      await refresh();
      showDialog(page);
      search.focus();
    },
  };
}

function makePage(search: HTMLElement, ...body: HTMLElement[]): HTMLDialogElement {
  const tool = (title: string, picture: string) =>
    element('button', { type: 'button', className: 'icon-button', title }, icon(picture));
  const helpText = element('div', { className: 'menu market-help', popover: 'auto', innerHTML: help });
  const helpButton = tool('Help on dialog', 'ti-help-circle');
  helpButton.id = 'marketplaceHelp';
  helpButton.popoverTargetElement = helpText;
  const close = tool('Close dialog', 'ti-x');
  close.addEventListener('click', () => page.close());

  const header = element(
    'div',
    { className: 'dialog-header' },
    element('h2', {}, 'Dialog Marketplace'),
    element('div', { className: 'field market-search' }, icon('ti-search'), search),
    element('div', { className: 'tool-row' }, helpButton, helpText, close),
  );
  const inner = element(
    'div',
    { className: 'modal-content', tabIndex: -1 },
    header,
    element('div', { className: 'market' }, ...body),
  );
  const page = element(
    'dialog',
    { id: 'marketplace', className: 'modal', closedBy: 'closerequest', ariaLabel: 'Dialog Marketplace' },
    element('div', { className: 'modal-dialog' }, inner),
  );
  document.body.append(page);
  return page;
}
