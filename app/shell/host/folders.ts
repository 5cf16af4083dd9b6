import { existsSync, readFileSync } from 'node:fs';
import { homedir, tmpdir } from 'node:os';
import { join } from 'node:path';

const home = homedir();
const settings = process.env.XDG_CONFIG_HOME ?? join(home, '.config');

/** Linux desktops give these folders names in the person's language, and write them down in one file. */
function localFolder(key: string): string | undefined {
  try {
    const names = readFileSync(join(settings, 'user-dirs.dirs'), 'utf8');
    return new RegExp(`^XDG_${key}_DIR="(.*)"`, 'm').exec(names)?.[1]?.replace('$HOME', home);
  } catch {
    return undefined;
  }
}

export const personalFolders = {
  home,
  desktop: localFolder('DESKTOP') ?? join(home, 'Desktop'),
  documents: localFolder('DOCUMENTS') ?? join(home, 'Documents'),
  downloads: localFolder('DOWNLOAD') ?? join(home, 'Downloads'),
};

function dataFolder(name: string): string {
  if (process.platform === 'win32')
    return join(process.env.APPDATA ?? join(home, 'AppData', 'Roaming'), name);
  if (process.platform === 'darwin') return join(home, 'Library', 'Application Support', name);
  return join(settings, name);
}

/** The folders that a program of this name works with. */
export function standardFolders(name: string) {
  const { documents } = personalFolders;
  return {
    userData: process.env.KIVORA_USER_DATA ?? dataFolder(name),
    documents: existsSync(documents) ? documents : home,
    temporary: tmpdir(),
  };
}
