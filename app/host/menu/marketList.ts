import { existsSync } from 'node:fs';
import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { replaceFile } from '../../shell/host/replaceFile';
import type { Store } from '../store';
import type { Credentials } from './credentials';
import { type Market, type MarketMenu, marketFolder, ownPath, readMarket } from './markets';
import type { MenuFiles } from './menuServices';

/** What a repository may ask for. */
interface Login {
  password?: string;
  ssh_key?: string;
}

/** Where the list of markets in use is. A production build gives each person a copy of their own. */
export async function findMarketplace(applicationFolder: string, userData: string, production: boolean) {
  const source = join(applicationFolder, 'marketplace.json');
  const copy = join(userData, 'marketplace.json');
  if (!production) return source;
  if (existsSync(copy)) return copy;
  if (!existsSync(source)) return source;
  const copied = readFile(source).then((list) => replaceFile(copy, list));
  // Without room for a copy, the menu still comes up.
  return copied.then(
    () => copy,
    () => source,
  );
}

/** The markets that a person gets dialogs from, beside the program's own. */
export class MarketList {
  constructor(
    private readonly files: Omit<MenuFiles, 'own'>,
    private readonly settings: Store,
    private readonly credentials: Credentials,
  ) {}

  get all(): Market[] {
    return (this.settings.get('market') as { markets?: Market[] } | undefined)?.markets ?? [];
  }

  /** The folder for the person's own dialogs. */
  get personal(): Market | undefined {
    return this.all.find(({ name, provider }) => name === 'User dialogs' && provider === 'file');
  }

  /** Reads the file. Passwords and keys that still stand in it move to where they are kept safe. */
  async read(): Promise<void> {
    const { markets } = JSON.parse(await readFile(await this.files.marketplace, 'utf8')) as {
      markets: (Market & Login)[];
    };
    const open = markets.filter(({ password, ssh_key }) => password || ssh_key);
    for (const market of open) {
      const { password, ssh_key } = market;
      await this.credentials.set(market.path, JSON.stringify({ password, ssh_key }));
      delete market.password;
      delete market.ssh_key;
    }
    if (open.length) await this.write(markets);
    else await this.settings.set({ market: { markets } });
  }

  /** What the markets offer, as their files are now. */
  menus = (): Promise<MarketMenu[]> =>
    Promise.all(
      this.all
        .filter(({ path }) => path !== ownPath)
        .map((market) => readMarket(market, this.files.applicationFolder)),
    );

  folderOf = (market: Market) => marketFolder(market, this.files.applicationFolder);

  async add(market: Market, login: Login = {}) {
    if (login.password || login.ssh_key) await this.credentials.set(market.path, JSON.stringify(login));
    await this.write([...this.all, market]);
  }

  /** Leaves a dialog out of what a repository offers. */
  leaveOut = (dialog: string, { path }: Market) =>
    this.write(
      this.all.map((market) =>
        market.path === path ? { ...market, deleted: [...(market.deleted ?? []), dialog] } : market,
      ),
    );

  async remove(path: string) {
    await this.credentials.delete(path);
    await this.write(this.all.filter((market) => market.path !== path));
  }

  login = async ({ path }: Market): Promise<Login> => JSON.parse((await this.credentials.get(path)) ?? '{}');

  private async write(markets: Market[]) {
    await replaceFile(await this.files.marketplace, JSON.stringify({ markets }));
    await this.settings.set({ market: { markets } });
  }
}
