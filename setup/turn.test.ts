import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { takeTurn } from './turn.js';

test('A second set-up waits for the first, also for one that is killed', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'kivora-turn-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const address = join(folder, 'turn.sock');
  // Busy as a set-up is, which waits for other programs.
  const busy = `import { takeTurn } from '${join(import.meta.dirname, 'turn.js')}';
    await takeTurn('${address}');
    console.log('busy');
    Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0);`;
  const first = spawn(process.execPath, ['--input-type=module', '-e', busy], {
    stdio: ['ignore', 'pipe', 'inherit'],
  });
  onTestFinished(() => void first.kill('SIGKILL'));
  await once(first.stdout, 'data');

  const second = takeTurn(address);
  const soon = new Promise((later) => setTimeout(later, 300, 'still waits'));
  expect(await Promise.race([second, soon])).toBe('still waits');
  first.kill('SIGKILL');
  (await second)();
  (await takeTurn(address))();
});
