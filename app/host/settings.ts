import { readdir } from 'node:fs/promises';
import { join } from 'node:path';
import { DefaultAppConfigurations, DefaultTheme, type PlotTheme, type Settings } from '../shared/settings';
import { Store } from './store';

/** The records of the menu, which a new version takes over together with the settings. */
const menuKeys = ['main', 'market', 'installed'];

/** The settings store of this version; a new one begins with what the newest older version had. */
export async function openSettings(userData: string, version: string): Promise<Store> {
  const name = `appconfig.v${version}.json`;
  const files = await readdir(userData);
  const settings = await Store.open(join(userData, name));
  const old = files.includes(name) ? undefined : getOldStore(files);
  const first = old
    ? restoreUserSettings(await Store.open(join(userData, `${old}.json`)), settings)
    : settings.set(getAppConfigFromFile(settings));
  // A full disk is told of at the next write, when there is a window to do that in.
  await first.catch(() => {});
  return settings;
}

/** The store of the newest version among these files, or the one from before versions had their own. */
export function getOldStore(files: string[]): string | undefined {
  const versions = files.flatMap((file) => /^appconfig\.v(.*)\.json$/.exec(file)?.[1] ?? []);
  if (versions.length === 0) return files.includes('config.json') ? 'config' : undefined;
  const newest = versions.reduce((best, version) => (isNewer(version, best) ? version : best), '0.0.0');
  return newest === '0.0.0' ? undefined : `appconfig.v${newest}`;
}

function isNewer(version: string, than: string) {
  const [parts, others] = [version, than].map((text) => text.trim().split('.').map(Number)) as [
    number[],
    number[],
  ];
  const difference = parts.findIndex((part, i) => part !== others[i]);
  return (parts[difference] ?? 0) > (others[difference] ?? Number.POSITIVE_INFINITY);
}

async function restoreUserSettings(old: Store, settings: Store) {
  const menu = menuKeys.map((key) => [key, old.get(key) ?? []]);
  await settings.set({ ...getAppConfigFromFile(old), ...Object.fromEntries(menu) });
}

export const getAppConfigFromFile = (store: Store): Settings => withDefaults(store, DefaultAppConfigurations);

export const getThemeFromStore = (store: Store): PlotTheme => withDefaults(store, DefaultTheme);

/** A missing value reads as its default, and so does what is left of a number field that was emptied. */
function withDefaults<Defaults extends object>(store: Store, defaults: Defaults) {
  const values = Object.entries(defaults).map(([key, standard]) => {
    const value = store.get(key) ?? standard;
    const isLost = typeof standard === 'number' && !isNumber(value);
    return [key, isLost ? standard : value];
  });
  return Object.fromEntries(values);
}

const isNumber = (value: unknown) => String(value).trim() !== '' && Number.isFinite(Number(value));
