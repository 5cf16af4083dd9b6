import { fork } from 'node:child_process';
import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import type { Log } from './log';
import type { MainWindow } from './mainWindow';

/** Has the set-up install the R packages that the window didn't wait for. The window says how far that is. */
export async function finishSetUp(applicationFolder: string, window: MainWindow, log: Log) {
  const found = await readFile(join(applicationFolder, 'library/found.json'), 'utf8').catch(() => '{}');
  if (!Object.values(JSON.parse(found).packages ?? {}).includes('coming')) return;
  const setUp = fork(join(applicationFolder, 'setup/behindWindow.js'), {
    cwd: applicationFolder,
    silent: true,
    // The program goes on without its terminal. On Windows it has none, and this would open one.
    detached: process.platform !== 'win32',
  });
  setUp.on('message', (status: string) => window.showStatus(status));
  for (const output of [setUp.stdout, setUp.stderr])
    output?.on('data', (text) => log.write({ message: `${text}`, source: 'set-up' }));
}
