import type { Marketplace, Ribbon, Shelf } from '../../shared/menu';
import { showErrorBox } from '../../shell/page/boxes';
import { element, icon } from '../../shell/page/element';
import { askInBox } from '../frame/formBox';
import { send } from '../host';

interface Services {
  /** Reads the marketplace anew and shows it. */
  refresh(): Promise<unknown>;
  /** Shows the ribbon and the marketplace after a change. */
  changed(ribbon: Ribbon): Promise<unknown>;
  /** Loads the installed dialogs of a repository as they are now. */
  reloadFrom(repo: string): Promise<unknown>;
  /** Shows a chapter, with the newest dialog in view. */
  showEnd(chapter: string): void;
  /** The ids that dialogs have. */
  taken(): string[];
}

function button(label: string, picture: string, act: () => unknown, className = 'button') {
  const made = element('button', { type: 'button', className }, icon(picture), label);
  made.addEventListener('click', async () => {
    made.disabled = true;
    try {
      await act();
    } catch (error) {
      await showErrorBox(label, error instanceof Error ? error.message : String(error));
    }
    made.disabled = false;
  });
  return made;
}

const section = (title: string, text: string, ...content: Node[]) =>
  element(
    'section',
    { className: 'market-section' },
    element('h3', {}, title),
    element('p', {}, text),
    ...content,
  );

const field = (label: string, control: HTMLElement) =>
  element('label', { className: 'field' }, element('b', {}, label), control);

/** Where the person's own dialogs come in. */
export function makeUpload({ folder, shelves }: Marketplace, { refresh, showEnd, taken }: Services) {
  const title = 'Your dialogs';
  if (folder === undefined) {
    const choose = async () => {
      await send('chooseDialogsFolder');
      await refresh();
    };
    return section(
      title,
      'Dialogs that you have written, or got from somebody, live in a folder of yours. Choose it first.',
      button('Select Folder', 'ti-folder-plus', choose, 'button primary'),
    );
  }

  const file = element('input', { type: 'file', id: 'formFile', accept: '.js' });
  const chapter = element(
    'select',
    { id: 'addDialogsChapter' },
    ...shelves.map(({ name }) => element('option', {}, name)),
  );
  async function upload() {
    const [chosen] = file.files ?? [];
    if (!chosen)
      return showErrorBox(
        'Dialog not specified',
        "Please click 'Choose File' to select a dialog file and then click 'Upload'",
      );
    const { tab, name } = shelves[chapter.selectedIndex] as Shelf;
    const sent = { name: chosen.name, text: await chosen.text(), chapter: { tab, name }, taken: taken() };
    if (!(await send('uploadDialog', sent))) return;
    await refresh();
    showEnd(name);
  }
  const place = button(folder, 'ti-folder-open', () => send('openDialogsFolder'), 'market-folder');
  return section(
    title,
    'Add a dialog file, then install it from its chapter.',
    element(
      'div',
      { className: 'market-upload' },
      field('Choose a dialog file to add', file),
      field('Chapter', chapter),
      button('Upload', 'ti-upload', upload, 'button primary'),
    ),
    element('p', { className: 'market-place' }, 'Dialogs Location: ', place),
  );
}

const repositoryFields = [
  ['repo', 'Url', '', 'text'],
  ['branch', 'Branch', 'main', 'text'],
  ['username', 'User', '', 'text'],
  ['password', 'Passkey', '', 'password'],
  ['ssh_key', 'SSHKey', '', ''],
] as const;

async function addRepository() {
  const boxes = repositoryFields.map(([name, label, value, type]) => ({
    name,
    label,
    // A key has several lines.
    box: type
      ? element('input', { value, type, autocomplete: 'off', required: name === 'repo' })
      : element('textarea', { rows: 3, spellcheck: false }),
  }));
  const content = element('div', {}, ...boxes.map(({ label, box }) => field(label, box)));
  const title = 'Add a git repository';
  if (!(await askInBox({ id: 'marketplaceGitPackage', title, content, agree: 'Add Package' }))) return;
  const value = Object.fromEntries(boxes.map(({ name, box }) => [name, box.value]));
  await send('addRepository', value as Record<(typeof repositoryFields)[number][0], string>);
}

/** The git repositories that dialogs come from. */
export function makeRepositories({ repositories }: Marketplace, { refresh, changed, reloadFrom }: Services) {
  // One that could not be fetched is there to be fetched again.
  const add = () => addRepository().finally(refresh);
  const update = async (path: string, repo: string) => {
    await send('fetchRepository', { path });
    await refresh();
    await reloadFrom(repo);
  };
  const remove = async (path: string) => {
    const ribbon = await send('removeRepository', { path });
    if (ribbon) await changed(ribbon);
  };
  const rows = repositories.map(({ path, repo, fetched }) =>
    element(
      'li',
      {},
      icon('ti-git-branch'),
      element('span', { title: path }, repo),
      button(fetched ? 'Update' : 'Fetch', 'ti-download', () => update(path, repo)),
      button('Remove', 'ti-x', () => remove(path)),
    ),
  );
  return section(
    'Git repositories',
    'A repository can bring many dialogs at once. It holds a menu file, dialogs.json, beside them.',
    element('ul', { className: 'market-repositories' }, ...rows),
    button('Add Repository', 'ti-plus', add),
  );
}
