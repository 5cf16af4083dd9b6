import type { FileFilter, FolderEntry, FoundPath, Picker } from '../../shared/desktop';
import { plainLetters } from '../../shared/plainLetters';

export interface Order {
  by: 'name' | 'changed' | 'size';
  falling: boolean;
}

const inOrder = new Intl.Collator(undefined, { numeric: true, sensitivity: 'base' }).compare;

/** The extension of the filter that the name ends with; the longest one, so that "csv.gz" wins over "gz". */
function extensionOf(name: string, extensions: string[]): string | undefined {
  return extensions
    .filter((extension) => name.toLowerCase().endsWith(`.${extension.toLowerCase()}`))
    .sort((one, other) => other.length - one.length)[0];
}

const fits = (name: string, { extensions }: FileFilter) =>
  extensions.includes('*') || extensionOf(name, extensions) !== undefined;

/** The type that a picker begins with: that of the file name on offer, or else the first one. */
export const firstType = (filters: FileFilter[], fileName = '') =>
  filters.find(({ extensions }) => extensionOf(fileName, extensions)) ?? filters[0];

/** The entries to show: folders first, then the files that the filter lets through. */
export function arrange(
  entries: FolderEntry[],
  typed: string,
  filter: FileFilter | undefined,
  { by, falling }: Order,
): FolderEntry[] {
  const wanted = plainLetters(typed);
  const shown = entries.filter(
    ({ name, folder }) =>
      plainLetters(name).includes(wanted) &&
      name.startsWith('.') === wanted.startsWith('.') &&
      (folder || !filter || fits(name, filter)),
  );
  const compare = (one: FolderEntry, other: FolderEntry) =>
    (by !== 'name' && one[by] - other[by]) || inOrder(one.name, other.name);
  return shown.sort(
    (one, other) => Number(other.folder) - Number(one.folder) || (falling ? -1 : 1) * compare(one, other),
  );
}

/** The name that a save gets: with the chosen type's extension, unless the person typed one that is offered. */
export function savedName(name: string, filters: FileFilter[], chosen: FileFilter | undefined): string {
  const offered = filters.flatMap(({ extensions }) => extensions);
  const extension = chosen?.extensions[0];
  if (!extension || extension === '*' || extensionOf(name, offered)) return name;
  return `${name}.${extension}`;
}

/** The name after the person chose another file type. */
export function retyped(name: string, filters: FileFilter[], chosen: FileFilter): string {
  const typed = extensionOf(
    name,
    filters.flatMap(({ extensions }) => extensions),
  );
  if (!typed || fits(name, chosen)) return name;
  return savedName(name.slice(0, -typed.length - 1), filters, chosen);
}

/** Under some of these names, Windows would write elsewhere what is saved. */
const refusedByWindows = /[<>:"|?*]|[. ]$|^(con|prn|aux|nul|com\d|lpt\d)(\.|$)/i;

/** Why a picker can't take what was typed; nothing where it can. */
export function objection(
  kind: Picker['kind'],
  { kind: found, path }: FoundPath,
  typed: string,
): string | undefined {
  if (found === 'nowhere') return `The folder of "${typed}" does not exist.`;
  if (
    kind === 'save' &&
    !path.startsWith('/') &&
    refusedByWindows.test(path.slice(path.lastIndexOf('\\') + 1))
  )
    return `Windows can't give a file the name "${typed}".`;
  if (kind === 'folder' && found !== 'folder') return `There is no folder "${typed}" here.`;
  if (kind === 'open' && found === 'free') return `There is no file "${typed}" here.`;
  return undefined;
}

/** The folders on the way to a path, from the top. */
export function waysTo(path: string): { name: string; path: string }[] {
  const separator = path.includes('\\') ? '\\' : '/';
  const top = /^(?:[A-Za-z]:\\|\\\\[^\\]+\\[^\\]+\\?|\/)/.exec(path)?.[0] ?? '';
  const ways = [{ name: top, path: top }];
  for (const name of path.slice(top.length).split(separator).filter(Boolean)) {
    const above = ways.at(-1)?.path ?? '';
    ways.push({ name, path: above.endsWith(separator) ? above + name : above + separator + name });
  }
  return ways;
}

/** The end of the folder part of a typed path, or 0 when only a name was typed. */
export function folderEnd(typed: string, windows: boolean): number {
  return Math.max(typed.lastIndexOf('/'), windows ? typed.lastIndexOf('\\') : -1) + 1;
}
