import { existsSync } from 'node:fs';
import { readFile, realpath, rm } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import type { Chapter, DialogCard, DialogUpload } from '../../shared/menu';
import { replaceFile } from '../../shell/host/replaceFile';
import { type MarketMenu, modulePath, readMenuFile } from './markets';
import { readCard, readId } from './moduleText';
import { addMenuItem, dialogsIn, isOwn, mapDialogs } from './storedMenu';

const fileOf = (path: string) => `${path}.js`;

/** The dialogs that the markets offer, by module path. A module that is not there has no card. */
export async function readCards(markets: MarketMenu[]): Promise<Map<string, DialogCard>> {
  const listed = markets.flatMap(({ market, folder, menu = [] }) =>
    menu.flatMap(dialogsIn).map((path) => ({ path, from: market.repo ?? folder })),
  );
  const cards = await Promise.all(
    listed
      .filter(({ path }) => !isOwn(path))
      .map(async ({ path, from }) => {
        const text = await readFile(fileOf(path), 'utf8').catch(() => undefined);
        return text === undefined ? [] : [[path, { ...readCard(text, path), from }] as const];
      }),
  );
  return new Map(cards.flat());
}

/** Says in the words of the box that is shown why a file was not taken. */
export class Refused extends Error {
  constructor(
    readonly title: string,
    message: string,
  ) {
    super(message);
  }
}

/** Says what cannot be read in a module, without running it. */
async function checkText(name: string, text: string) {
  const { transform } = await import('esbuild');
  try {
    await transform(text, { loader: 'js', format: 'esm', sourcefile: name, logLevel: 'silent' });
  } catch (error) {
    throw new Refused('Error uploading dialog', (error as Error).message);
  }
}

/** Puts a dialog's file into the folder of the person's own dialogs, and into a chapter of its menu. */
export async function addDialogFile({ folder }: MarketMenu, { name, text, chapter, taken }: DialogUpload) {
  const refuse = (message: string) => new Refused('Dialog Error', message);
  await checkText(name, text);
  const id = readId(text);
  if (!id) throw refuse('Ingested dialog does not contain dialog ID');
  if (id.includes('_'))
    throw refuse(`The dialog ID "${id}" holds an underscore. Please take it out of the ID.`);
  if (taken.includes(id))
    throw refuse(
      'Dialog you trying to ingest already exists, please change dialog ID, or remove existing dialog',
    );
  if (!/^[^\\/]+\.js$/.test(name)) throw refuse('A dialog is a file whose name ends in ".js".');
  const file = join(folder, name);
  if (existsSync(file))
    throw refuse('Dialog with that filename already exists, please provide other name to dialog');

  const { menu } = await readMenuFile(join(folder, 'dialogs.json'));
  await replaceFile(file, text);
  await writeMenu(folder, addMenuItem(menu, modulePath(`./${name}`, folder), chapter));
}

/** Takes a dialog out of the menus of the markets, and deletes its file if that lies in the folder of one. */
export async function deleteDialogFile(path: string, markets: MarketMenu[]) {
  for (const { folder, menu = [] } of markets) {
    if (!menu.some((chapter) => dialogsIn(chapter).includes(path))) continue;
    const record = await readMenuFile(join(folder, 'dialogs.json'));
    await writeMenu(
      folder,
      mapDialogs(record.menu, (entry) => (modulePath(entry, folder) === path ? undefined : entry)),
    );
  }
  const file = await realpath(fileOf(path)).catch(() => undefined);
  const folders = await Promise.all(markets.map(({ folder }) => realpath(folder).catch(() => undefined)));
  if (file && folders.some((folder) => folder && isInside(file, folder))) await rm(file);
}

function isInside(file: string, folder: string): boolean {
  const above = dirname(file);
  return above === folder || (above !== file && isInside(above, folder));
}

export const writeMenu = (folder: string, menu: Chapter[]) =>
  replaceFile(join(folder, 'dialogs.json'), JSON.stringify({ menu }));
