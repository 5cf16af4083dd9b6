import type { Entry } from '../../shared/menu';
import { element, icon } from '../../shell/page/element';
import { cleanMarkup } from '../markup/clean';
import { escapeMarkup } from '../markup/escape';
import type { DialogChanges } from './changes';
import type { Shown } from './shown';

const kindOf = ({ from }: Shown) => (from === undefined ? 'Base dialog' : 'User Dialog');

const about = ({ entry, from = '' }: Shown) => cleanMarkup(entry.description ?? escapeMarkup(from));

/** The dialogs that a text stands in; those that are called so come first. */
export function findDialogs(all: Shown[], text: string): Shown[] {
  const placeIn = (shown: Shown) =>
    [shown.entry.name, about(shown).textContent, shown.chapter.name, kindOf(shown)].findIndex((part) =>
      part?.toLowerCase().includes(text.toLowerCase()),
    );
  return all.filter((shown) => placeIn(shown) >= 0).sort((one, other) => placeIn(one) - placeIn(other));
}

export function makeCard(shown: Shown, changes: DialogChanges, open: (entry: Entry) => unknown): HTMLElement {
  const { entry, installed, from } = shown;
  const tool = (ariaLabel: string, picture: string, act: (shown: Shown) => unknown) => {
    const button = element('button', { type: 'button', className: 'icon-button', ariaLabel }, icon(picture));
    button.addEventListener('click', () => act(shown));
    return button;
  };
  const text = (label: string, className: string, act: () => unknown) => {
    const button = element('button', { type: 'button', className }, label);
    button.addEventListener('click', act);
    return button;
  };

  const tools = element('div', { className: 'tool-row' });
  if (from && installed) tools.append(tool('Reload Dialog', 'ti-refresh', changes.reload));
  if (from) tools.append(tool('Delete', 'ti-trash', changes.remove));
  if (installed) tools.append(text('Hide', 'hide', () => changes.hide(shown)));
  else tools.append(text('Install', 'button', () => changes.install(shown)));

  const name = installed ? text(entry.name, 'market-name', () => open(entry)) : entry.name;
  const kind = element('span', { className: from ? 'user' : '' }, kindOf(shown));
  kind.dataset.chapter = shown.chapter.name;
  const card = element(
    'article',
    { className: `card market-card${installed ? '' : ' offered'}` },
    element('div', { className: 'market-icon' }, icon(entry.icon)),
    element('h3', {}, name),
    element('p', { title: from ?? '' }, about(shown)),
    element('footer', {}, kind, tools),
  );
  card.dataset.path = shown.path;
  return card;
}
