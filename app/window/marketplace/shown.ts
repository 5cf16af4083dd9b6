import type { Entry, Shelf } from '../../shared/menu';
import type { DialogSource } from '../menu/record';

/** A dialog as the Dialog Marketplace shows it. */
export interface Shown {
  path: string;
  entry: Entry;
  installed: boolean;
  chapter: Pick<Shelf, 'tab' | 'name'>;
  /** Where a dialog of others comes from. */
  from?: string;
}

/** The dialogs of all chapters, without those that this version has no more. */
export function shownDialogs(shelves: Shelf[], dialogs: DialogSource): Shown[] {
  const own = new Set(dialogs.paths().values());
  return shelves.flatMap(({ tab, name, dialogs: listed }) =>
    listed.flatMap(({ path, installed, card }) => {
      if (!card && !own.has(path)) return [];
      const entry = card ?? dialogs.entryOf(path);
      return { path, entry, installed, chapter: { tab, name }, from: card?.from };
    }),
  );
}
