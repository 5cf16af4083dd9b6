import { readFile } from 'node:fs/promises';
import { posix, resolve } from 'node:path';
import type { Chapter, MenuRecord } from '../../shared/menu';
import { changeBkslashToFrwdslash } from '../../shared/paths';
import { mapDialogs } from './storedMenu';

/** A folder of dialogs with a menu file of its own, or the clone of a git repository that holds one. */
export interface Market {
  name: string;
  /** Of the menu file. A relative path begins at the application folder. */
  path: string;
  provider: 'file' | 'git';
  repo?: string;
  branch?: string;
  username?: string;
  /** Dialogs that the person has deleted. Their files stay: git updates no clone that was changed. */
  deleted?: string[];
}

/** What a market offers, with whole paths. Without a menu, its file cannot be read. */
export interface MarketMenu {
  market: Market;
  folder: string;
  menu?: Chapter[];
}

/** The market that stands for the program's own menu. */
export const ownPath = './dialogs.json';

/** The whole path of a module that a menu file in `folder` names, without the ending. */
export const modulePath = (entry: string, folder: string) =>
  changeBkslashToFrwdslash(entry)
    .replace(/^\.\.?\/.*/, (relative) => posix.join(folder, relative))
    .replace(/\.js$/, '');

export const marketFolder = (market: Market, applicationFolder: string) =>
  changeBkslashToFrwdslash(resolve(applicationFolder, market.path, '..'));

export async function readMenuFile(path: string): Promise<MenuRecord> {
  const record = JSON.parse(await readFile(path, 'utf8'));
  const isMenu = Array.isArray(record?.menu) && record.menu.every((chapter: Chapter) => chapter?.tab);
  if (!isMenu) throw new Error(`"${path}" holds no menu.`);
  return record;
}

export async function readMarket(market: Market, applicationFolder: string): Promise<MarketMenu> {
  const folder = marketFolder(market, applicationFolder);
  try {
    const { menu } = await readMenuFile(`${folder}/dialogs.json`);
    const offered = (path: string) => (market.deleted?.includes(path) ? undefined : path);
    return { market, folder, menu: mapDialogs(menu, (entry) => offered(modulePath(entry, folder))) };
  } catch {
    return { market, folder };
  }
}
