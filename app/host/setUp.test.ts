import { mkdir, mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import type { Log } from './log';
import type { MainWindow } from './mainWindow';
import { finishSetUp } from './setUp';

test.skipIf(process.platform === 'win32')(
  'packages go on being installed when the terminal is closed, as the program does',
  async () => {
    const folder = await mkdtemp(join(tmpdir(), 'kivora-set-up-'));
    onTestFinished(() => rm(folder, { recursive: true }));
    for (const name of ['library', 'setup']) await mkdir(join(folder, name));
    await writeFile(join(folder, 'library/found.json'), '{ "packages": { "rare": "coming" } }');
    const work = 'process.send(String(process.pid)); setTimeout(() => {}, 10_000);';
    await writeFile(join(folder, 'setup/behindWindow.js'), work);

    const id = await new Promise<string>((resolve) => {
      const window = { showStatus: resolve } as MainWindow;
      void finishSetUp(folder, window, { write() {} } as unknown as Log);
    });
    // A group of its own is not ended with all others of the terminal.
    expect(() => process.kill(-Number(id))).not.toThrow();
  },
);
