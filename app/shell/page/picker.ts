import type { DesktopHostCalls, Folder, FolderEntry, Picker, Place } from '../../shared/desktop';
import { showBox } from './boxes';
import { element, icon } from './element';
import { folderList } from './folderList';
import { toHost } from './line';
import { arrange, folderEnd, type Order, retyped, savedName, waysTo } from './pickerRules';
import './picker.css';

const send = toHost<DesktopHostCalls>();

const actions: Record<Picker['kind'], string> = { open: 'Open', save: 'Save', folder: 'Choose' };

const placeIcons: Record<Place['kind'], string> = {
  home: 'ti-home',
  desktop: 'ti-device-desktop',
  documents: 'ti-file-text',
  downloads: 'ti-download',
  drive: 'ti-database',
  recent: 'ti-folder',
};

let order: Order = { by: 'name', falling: false };

/**
 * The dialog that chooses a path. Its one field takes all that is typed: part of a name narrows the list, a
 * folder followed by a slash goes there.
 */
export function makePicker(picker: Picker, places: Place[], start: Folder, done: (path: string) => void) {
  const { kind, title, button = actions[kind], filters = [], fileName = '' } = picker;
  let folder = start;
  let filter = filters[0];
  /** What narrows the list. The field may say more: the name of the entry that is pointed at. */
  let narrowed = '';
  let turn = Promise.resolve();

  /** Clicks and keys are worked off in order, also while a slow folder is read. */
  const inTurn = (work: () => Promise<void> | void) => () => {
    turn = turn.then(work).catch((error: Error) => say(error.message));
  };
  const find = (typed: string) => send('findPath', { folder: folder.path, typed });

  const files = folderList({
    point: follow,
    open: (entry) => inTurn(() => (entry.folder ? enter(entry.name) : finish()))(),
    order(chosen) {
      order = chosen;
      show();
    },
  });
  const name = element('input', {
    type: 'text',
    id: 'pickerName',
    autocomplete: 'off',
    spellcheck: false,
    autofocus: true,
    value: fileName && savedName(fileName, filters, filter),
    oninput: inTurn(read),
    onkeydown: move,
  });
  const message = element('p', { className: 'picker-message', role: 'status' });
  const way = element('nav', { className: 'picker-way', ariaLabel: 'Folder' });

  function say(text: string) {
    message.textContent = text;
  }

  function show() {
    const entries = kind === 'folder' ? folder.entries.filter((entry) => entry.folder) : folder.entries;
    const shown = arrange(entries, narrowed, filter, order);
    const none = kind === 'folder' ? 'This folder holds no other folder.' : 'This folder is empty.';
    files.show(shown, order, entries.length ? 'Nothing in this folder fits.' : none);
    if (narrowed) files.point(0);
    way.replaceChildren(...waysTo(folder.path).map((step) => goButton(step.name, step.path)));
    say('');
  }

  const goButton = (text: string, path: string, ...before: Node[]) =>
    element('button', { type: 'button', title: path, onclick: inTurn(() => enter(path)) }, ...before, text);

  async function list(path: string) {
    folder = await send('listFolder', { path });
    narrowed = '';
    show();
    way.lastElementChild?.scrollIntoView();
  }

  async function enter(typed: string) {
    await list((await find(typed)).path);
    if (kind !== 'save') name.value = '';
  }

  /** Takes in what was typed. */
  async function read() {
    const end = folderEnd(name.value, folder.path.includes('\\'));
    const typed = name.value.slice(0, end);
    if (end > 0) {
      const found = await find(typed);
      if (found.kind !== 'folder') return;
      await list(found.path);
      // Only now: the person types on meanwhile.
      if (name.value.startsWith(typed)) name.value = name.value.slice(end);
      return read();
    }
    if (kind === 'save') {
      files.point(-1);
    } else {
      narrowed = name.value.trim();
      show();
    }
  }

  function follow(entry: FolderEntry | undefined) {
    if (entry && !(kind === 'save' && entry.folder)) name.value = entry.name;
  }

  function move(event: KeyboardEvent) {
    const step = { ArrowDown: 1, ArrowUp: -1, PageDown: 10, PageUp: -10 }[event.key];
    const up = (event.altKey && event.key === 'ArrowUp') || (event.key === 'Backspace' && !name.value);
    if (up) inTurn(() => enter('..'))();
    else if (step) follow(files.move(step));
    else return;
    event.preventDefault();
  }

  async function finish() {
    const pointed = files.pointed();
    const typed = name.value.trim();
    if (kind === 'save') {
      if (pointed?.folder) return enter(pointed.name);
      if (!typed) return say('Type a name for the file.');
    }
    let found = await find(kind === 'save' ? savedName(typed, filters, filter) : typed);
    if (found.kind === 'free' && kind !== 'save' && pointed) found = await find(pointed.name);

    if (found.kind === 'nowhere') return say(`The folder of "${typed}" does not exist.`);
    if (found.kind === 'folder' && kind !== 'folder') return enter(found.path);
    if (found.kind !== 'folder' && kind === 'folder') return say(`There is no folder "${typed}" here.`);
    if (found.kind === 'free' && kind === 'open') return say(`There is no file "${typed}" here.`);
    if (found.kind === 'file' && kind === 'save' && !(await mayReplace(found.path))) return;
    await send('rememberFolder', { path: folder.path });
    done(found.path);
  }

  const newFolder = element(
    'button',
    { type: 'button', className: 'button' },
    icon('ti-folder-plus'),
    'New folder',
  );
  newFolder.onclick = () => {
    const field = element('input', {
      type: 'text',
      placeholder: 'Name of the new folder',
      ariaLabel: 'New folder',
    });
    field.onblur = () => field.replaceWith(newFolder);
    field.onkeydown = (event) => {
      if (event.key !== 'Enter' && event.key !== 'Escape') return;
      event.preventDefault();
      const typed = field.value.trim();
      name.focus();
      if (event.key === 'Enter' && typed) inTurn(() => make(typed))();
    };
    newFolder.replaceWith(field);
    field.focus();
  };

  async function make(typed: string) {
    await send('makeFolder', { path: (await find(typed)).path });
    await enter(typed);
  }

  const types = element(
    'select',
    { ariaLabel: 'File type', hidden: filters.length < 2 },
    ...filters.map((offered) => element('option', {}, offered.name)),
  );
  types.onchange = () => {
    filter = filters[types.selectedIndex];
    if (filter && kind === 'save') name.value = retyped(name.value, filters, filter);
    show();
  };

  const form = element(
    'form',
    {
      onsubmit(event) {
        event.preventDefault();
        inTurn(finish)();
      },
    },
    element('header', {}, element('h2', {}, title), ...(kind === 'open' ? [] : [newFolder])),
    element(
      'nav',
      { className: 'picker-places', ariaLabel: 'Places' },
      ...places.map((place) => goButton(place.name, place.path, icon(placeIcons[place.kind]))),
    ),
    element('div', { className: 'picker-folder' }, way, files.view),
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
  show();
  return dialog;
}

async function mayReplace(path: string): Promise<boolean> {
  const { button } = await showBox({
    kind: 'warning',
    title: 'Replace the file?',
    message: `${path} already exists. Saving replaces what is in it.`,
    buttons: ['Cancel', 'Replace'],
  });
  return button === 'Replace';
}
