import { existsSync } from 'node:fs';
import { mkdir, mkdtemp, rm, symlink } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test, vi } from 'vitest';
import { startBrowser } from './startBrowser';

vi.mock('puppeteer-core', () => ({ launch: async () => ({}) }));

test.skipIf(process.platform === 'win32')(
  'the next start removes what a killed browser has left',
  async () => {
    const userData = await mkdtemp(join(tmpdir(), 'kivora-'));
    const left = await mkdtemp(join(tmpdir(), 'org.chromium.'));
    await symlink('1234', join(left, 'SingletonCookie'));
    await mkdir(join(userData, 'browser'));
    await symlink(join(left, 'SingletonSocket'), join(userData, 'browser/SingletonSocket'));
    await startBrowser(userData, false);
    expect(existsSync(left)).toBe(false);
    await rm(userData, { recursive: true });
  },
);
