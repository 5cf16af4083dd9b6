import type { Chapter } from '../../shared/menu';
import type { MarketMenu } from './markets';
import { addChapter, dialogsIn, isOwn } from './storedMenu';

/**
 * Carries the dialogs that a person has installed from the menu of the last run into the program's own menu, which
 * may be that of a new version. A market that cannot be read just now keeps its dialogs.
 */
export function migrate(old: Chapter[], own: Chapter[], markets: MarketMenu[]): Chapter[] {
  const chapters = markets.flatMap(({ menu = [] }) => menu);
  const listed = new Set(chapters.flatMap(dialogsIn));
  const away = markets.filter(({ menu }) => !menu).map(({ folder }) => `${folder}/`);
  const isInstalled = (path: string) =>
    !isOwn(path) && (listed.has(path) || away.some((folder) => path.startsWith(folder)));

  return old.reduce((menu, chapter) => {
    const installed = dialogsIn(chapter).filter(isInstalled);
    const to = menu.find(({ tab }) => tab === chapter.tab);
    if (to) {
      const moved = { ...to, buttons: [...(to.buttons ?? []), ...installed] };
      return menu.map((known) => (known === to ? moved : known));
    }
    // The new version has dropped the chapter.
    const wanted = installed.length || chapters.some(({ tab }) => tab === chapter.tab);
    return wanted ? addChapter(menu, chapter) : menu;
  }, own);
}

/** The dialogs of markets that stand in chapters which the menu does not have, one line a chapter. */
export const withoutPlace = (menu: Chapter[], markets: MarketMenu[]): string[] =>
  markets
    .flatMap((market) => market.menu ?? [])
    .filter((chapter) => dialogsIn(chapter).length && !menu.some(({ tab }) => tab === chapter.tab))
    .map((chapter) => `'${dialogsIn(chapter)}' cannot be installed under '${chapter.tab}'`);
