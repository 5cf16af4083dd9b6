import type { Handlers } from '../../shared/link';
import type { HostCalls } from '../../shared/messages';
import { Credentials } from './credentials';
import { MarketList } from './marketList';
import { marketplaceHandlers } from './marketplace';
import { readMenuFile } from './markets';
import type { MenuServices } from './menuServices';
import { MenuStore } from './menuStore';
import { migrate, withoutPlace } from './migration';

/** Brings the person's menu up to that of this version, and answers what the page asks about it. */
export function openMenu(services: MenuServices) {
  const { menuFiles, shell, settings, window } = services;
  const store = new MenuStore(settings, shell.serveFile);
  const markets = new MarketList(menuFiles, settings, new Credentials(shell.folders.userData));
  const ready = start();

  async function start() {
    const unread: string[] = [];
    await markets.read().catch(async () => unread.push(await menuFiles.marketplace));
    const menus = await markets.menus();
    for (const { market, folder, menu } of menus)
      if (!menu && market.provider === 'file') unread.push(`${folder}/dialogs.json`);

    const old = store.menu;
    const own = await readMenuFile(menuFiles.own).catch(() => undefined);
    if (own) await store.save(migrate(old, own.menu, menus));
    else unread.push(menuFiles.own);

    await tellOnce('Some menus cannot be read', 'The ribbon keeps what it had from these files:', unread);
    await tellOnce(
      'Unable to install one or more user dialogs',
      'Due to changes in the menu structure following dialogs are not installed under the respective menu location:',
      old.length ? withoutPlace(old, menus) : [],
    );
  }

  /** Shows a box when there is something that the last start did not say already. */
  async function tellOnce(title: string, message: string, lines: string[]) {
    const said = { ...(settings.get('said') as Record<string, string[]>) };
    const isNew = lines.some((line) => !said[title]?.includes(line));
    if (isNew || said[title]?.length) await settings.set({ said: { ...said, [title]: lines } });
    if (!isNew) return;
    const text = [message, ...lines].join('\n');
    void window.showBox({ kind: 'warning', title, message: text, buttons: ['OK'] });
  }

  return {
    async readMenu() {
      await ready;
      return store.ribbon;
    },
    moveButton: ({ tab, key, before }) => store.move(tab, key, before),
    ...marketplaceHandlers({ ...services, store, markets }),
  } satisfies Partial<Handlers<HostCalls>>;
}

export type MenuHandlers = ReturnType<typeof openMenu>;
