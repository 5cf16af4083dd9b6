import type { Picker, Place } from '../../shared/desktop';
import { element, icon } from './element';
import { firstType, waysTo } from './pickerRules';
import './picker.css';

const actions: Record<Picker['kind'], string> = { open: 'Open', save: 'Save', folder: 'Choose' };

const placeIcons: Record<Place['kind'], string> = {
  home: 'ti-home',
  desktop: 'ti-device-desktop',
  documents: 'ti-file-text',
  downloads: 'ti-download',
  samples: 'ti-flask',
  drive: 'ti-database',
  recent: 'ti-folder',
};

interface Watcher {
  /** The name field has changed. */
  type(): void;
  press(event: KeyboardEvent): void;
  goTo(path: string): void;
  makeFolder(name: string): void;
  /** Another file type was chosen. */
  filter(): void;
  finish(): void;
}

/** What a picker looks like: places, the way to a folder, the folder's files, and the field for a name. */
export function pickerPage(picker: Picker, places: Place[], files: HTMLElement, watcher: Watcher) {
  const { kind, title, button = actions[kind], filters = [] } = picker;
  const type = firstType(filters, picker.fileName);
  const name = element('input', {
    type: 'text',
    id: 'pickerName',
    autocomplete: 'off',
    spellcheck: false,
    autofocus: true,
    oninput: watcher.type,
    onkeydown: watcher.press,
  });
  const message = element('p', { className: 'picker-message', role: 'status' });
  const way = element('nav', { className: 'picker-way', ariaLabel: 'Folder' });
  const types = element(
    'select',
    {
      ariaLabel: 'File type',
      hidden: filters.length < 2,
      onchange: watcher.filter,
    },
    ...filters.map((offered) => element('option', { selected: offered === type }, offered.name)),
  );
  const goButton = (text: string, path: string, ...before: Node[]) =>
    element('button', { type: 'button', title: path, onclick: () => watcher.goTo(path) }, ...before, text);

  const heading = element('header', {}, element('h2', {}, title));
  if (kind !== 'open') heading.append(newFolder(watcher.makeFolder, name));
  const form = element(
    'form',
    {
      onsubmit(event) {
        event.preventDefault();
        watcher.finish();
      },
    },
    heading,
    element(
      'nav',
      { className: 'picker-places', ariaLabel: 'Places' },
      ...places.map((place) => goButton(place.name, place.path, icon(placeIcons[place.kind]))),
    ),
    element('div', { className: 'picker-folder' }, way, files),
    element(
      'footer',
      {},
      element('label', { htmlFor: 'pickerName' }, kind === 'folder' ? 'Folder' : 'File'),
      name,
      types,
      message,
      element('button', { className: 'button primary' }, button),
      element('button', { type: 'button', className: 'button', onclick: () => dialog.close() }, 'Cancel'),
    ),
  );
  const dialog: HTMLDialogElement = element('dialog', { className: 'picker', ariaLabel: title }, form);

  return {
    dialog,
    name,
    types,
    say(text: string) {
      message.textContent = text;
    },
    showWay(path: string) {
      way.replaceChildren(...waysTo(path).map((step) => goButton(step.name, step.path)));
      way.lastElementChild?.scrollIntoView();
    },
  };
}

/** A button that a field for the folder's name takes the place of; the keyboard then goes on at `next`. */
function newFolder(make: (name: string) => void, next: HTMLElement): HTMLElement {
  const button = element(
    'button',
    { type: 'button', className: 'button' },
    icon('ti-folder-plus'),
    'New folder',
  );
  button.onclick = () => {
    const field = element('input', {
      type: 'text',
      placeholder: 'Name of the new folder',
      ariaLabel: 'New folder',
    });
    field.onblur = () => field.replaceWith(button);
    field.onkeydown = (event) => {
      if (event.key !== 'Enter' && event.key !== 'Escape') return;
      event.preventDefault();
      const typed = field.value.trim();
      next.focus();
      if (event.key === 'Enter' && typed) make(typed);
    };
    button.replaceWith(field);
    field.focus();
  };
  return button;
}
