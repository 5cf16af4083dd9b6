import { constants, existsSync, readFileSync, rmSync } from 'node:fs';
import { access, cp, mkdir, mkdtemp } from 'node:fs/promises';
import { homedir, tmpdir } from 'node:os';
import { basename, join } from 'node:path';
import { readRegistry } from './registry.js';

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

/** On Windows they can be elsewhere, such as in OneDrive. */
const moved =
  process.platform === 'win32'
    ? readRegistry('HKCU\\Software\\Microsoft\\Windows\\CurrentVersion\\Explorer\\User Shell Folders')
    : {};

export const personalFolders = {
  home,
  desktop: moved.Desktop ?? localFolder('DESKTOP') ?? join(home, 'Desktop'),
  documents: moved.Personal ?? localFolder('DOCUMENTS') ?? join(home, 'Documents'),
  downloads:
    moved['{374DE290-123F-4565-9164-39C4925E467B}'] ?? localFolder('DOWNLOAD') ?? join(home, 'Downloads'),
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

/** Makes sure of the folder for the program's stores. Where nothing can be written, copies of them serve for one run. */
export async function makeWritable(userData: string): Promise<string> {
  try {
    await mkdir(userData, { recursive: true, mode: 0o700 });
    await access(userData, constants.W_OK);
    return userData;
  } catch {
    const copy = await mkdtemp(join(tmpdir(), 'kivora-stores-'));
    process.on('exit', () => {
      try {
        // The browser writes into it to the last.
        rmSync(copy, { recursive: true, force: true, maxRetries: 10, retryDelay: 50 });
      } catch {
        // An error here would keep the program from ending.
      }
    });
    const isStore = (path: string) => path === userData || basename(path).endsWith('.json');
    await cp(userData, copy, { recursive: true, filter: isStore }).catch(() => {});
    return copy;
  }
}
