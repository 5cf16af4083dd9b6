import { existsSync } from 'node:fs';
import { homedir, tmpdir } from 'node:os';
import { join } from 'node:path';

/** The person's folders, where this platform keeps them. */
export function standardFolders(name: string) {
  const home = homedir();
  const settings = {
    win32: process.env.APPDATA ?? join(home, 'AppData', 'Roaming'),
    darwin: join(home, 'Library', 'Application Support'),
  }[process.platform as string];
  const documents = join(home, 'Documents');
  return {
    userData:
      process.env.KIVORA_USER_DATA ??
      join(settings ?? process.env.XDG_CONFIG_HOME ?? join(home, '.config'), name),
    documents: existsSync(documents) ? documents : home,
    temporary: tmpdir(),
  };
}
