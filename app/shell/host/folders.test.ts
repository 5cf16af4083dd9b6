import { mkdtemp, rm, stat, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { makeWritable } from './folders';

test('the stores go elsewhere when their folder cannot be made', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'kivora-folders-'));
  expect(await makeWritable(join(folder, 'new'))).toBe(join(folder, 'new'));
  await writeFile(join(folder, 'file'), '');
  const instead = await makeWritable(join(folder, 'file/inside'));
  expect((await stat(instead)).isDirectory()).toBe(true);
  await Promise.all([folder, instead].map((made) => rm(made, { recursive: true })));
});
