import type { Chapter, DialogCard, Shelf } from '../../shared/menu';
import { dialogsIn, isOwn, nameOf } from './storedMenu';

/** These hold the program's own buttons, which nobody hides. */
const fixed = ['file', 'tools'];

/** The chapters that dialogs can be added to. */
export const openChapters = (menu: Chapter[]) => menu.filter(({ tab }) => !fixed.includes(tab));

/**
 * Every dialog by chapter: those of the ribbon, and after them those that menu files offer beside it. Without a card,
 * a dialog of others is left out.
 */
export function makeShelves(ribbon: Chapter[], offered: Chapter[], cards: Map<string, DialogCard>): Shelf[] {
  const installed = new Set(ribbon.flatMap(dialogsIn));
  const shelves = new Map<string, Shelf>();
  const seen = new Set<string>();
  for (const chapter of openChapters([...ribbon, ...offered])) {
    const name = nameOf(chapter);
    const shelf = shelves.get(name) ?? { tab: chapter.tab, name, dialogs: [] };
    shelves.set(name, shelf);
    for (const path of dialogsIn(chapter)) {
      const card = cards.get(path);
      if (seen.has(path) || !(card || isOwn(path))) continue;
      seen.add(path);
      shelf.dialogs.push({ path, installed: installed.has(path), card });
    }
  }
  return [...shelves.values()];
}
