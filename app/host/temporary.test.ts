// biome-ignore-all lint/suspicious/noTemplateCurlyInString: these are the placeholders of the configuration file
import { existsSync } from 'node:fs';
import { mkdir, mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import type { Configuration } from './configuration';
import { candidates, folderProblem, temporaryFolders } from './temporary';

const set = (TMP: string) => ({ scriptPath: '', env: { TMP } });
const configuration: Configuration = {
  version: '1.0.0',
  mode: 'prod',
  addresses: { releases: '' },
  pyOptions: set('/none'),
  pyOptionsWin: set('D:/own'),
  pyOptionsMacOs: set('${OWN}'),
};

test.each<[string, NodeJS.Platform, NodeJS.ProcessEnv, string[]]>([
  ['the configured one', 'win32', {}, ['/system', 'D:/own']],
  ['one that is not set', 'darwin', {}, ['/system']],
  ["the person's own", 'linux', { TEMP: '/mine' }, ['/system', '/mine']],
  ["not Windows's own", 'win32', { TEMP: 'c:\\windows\\TEMP' }, ['/system', 'D:/own']],
])('the folders that may hold temporary files: %s', (_, platform, variables, folders) => {
  const places = { platform, variables, temporary: '/system', userData: '' };
  expect(candidates(configuration, places)).toEqual(folders);
});

test('without a usable folder the person is told why, and a run still has one', async () => {
  const userData = await mkdtemp(join(tmpdir(), 'kivora-temporary-'));
  const [accented, file] = [join(userData, 'Jörg'), join(userData, 'file')];
  await mkdir(accented);
  await writeFile(file, '');
  expect(await folderProblem(accented)).toBe('Path contains non-ASCII characters');
  expect(await folderProblem(join(userData, 'a?'))).toBe('Path contains non-ASCII characters');
  expect(await folderProblem(join(userData, 'none'))).toBe('Path does not exists.');
  expect(await folderProblem(file)).toBe('No write access.');
  expect(await folderProblem(userData)).toBeUndefined();
  const places = { platform: 'linux', variables: {}, temporary: file, userData } as const;
  const { problem, plots } = await temporaryFolders(configuration, places);
  expect([problem, existsSync(plots)]).toEqual(['No write access.', true]);
  // Chosen then, it serves from now on.
  const next = await temporaryFolders(configuration, { ...places, last: userData });
  expect([next.problem, next.usertemp]).toEqual([undefined, userData]);
  await rm(userData, { recursive: true });
});
