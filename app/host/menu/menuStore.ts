import type { Chapter, Entry, MenuRecord, Ribbon } from '../../shared/menu';
import type { Store } from '../store';
import { addMenuItem, dialogsIn, isOwn, moveMenuItem, removeMenuItem } from './storedMenu';

/** The ribbon's menu as the person has it, kept in the settings. */
export class MenuStore {
  readonly #addresses = new Map<string, string>();

  constructor(
    private readonly settings: Store,
    /** Lets the page load a file, and gives its address. */
    private readonly serveFile: (path: string) => string,
  ) {}

  get menu(): Chapter[] {
    return (this.settings.get('main') as MenuRecord | undefined)?.menu ?? [];
  }

  /** How the ribbon shows the dialogs that the person has installed, as they said when they were loaded. */
  get entries(): Record<string, Entry> {
    return { ...(this.settings.get('installed') as object) };
  }

  get ribbon(): Ribbon {
    const { menu, entries } = this;
    const paths = menu.flatMap(dialogsIn).filter((path) => !isOwn(path) && entries[path]);
    const installed = paths.map((path) => {
      const address = this.#addresses.get(path) ?? this.serve(path);
      return [path, { address, entry: entries[path] as Entry }];
    });
    return { menu, installed: Object.fromEntries(installed) };
  }

  has = (path: string) => this.menu.some((chapter) => dialogsIn(chapter).includes(path));

  /** Gives a module a new address, at which the page finds it as it is now. */
  serve(path: string): string {
    const address = this.serveFile(`${path}.js`);
    this.#addresses.set(path, address);
    return address;
  }

  save = (menu: Chapter[]) => this.settings.set({ main: { menu } });

  async install(path: string, chapter: Pick<Chapter, 'tab' | 'name'>, entry?: Entry) {
    if (entry) await this.settings.set({ installed: { ...this.entries, [path]: entry } });
    await this.save(addMenuItem(this.menu, path, chapter));
  }

  async hide(path: string) {
    const { [path]: _, ...installed } = this.entries;
    await this.settings.set({ installed });
    await this.save(removeMenuItem(this.menu, path));
  }

  move = (tab: string, key: string, before?: string) => this.save(moveMenuItem(this.menu, tab, key, before));
}
