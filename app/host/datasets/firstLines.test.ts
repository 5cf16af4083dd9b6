import { mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { firstLines } from './firstLines';

const long = `Größe\n${'ü'.repeat(50_000)}`;

test.each([
  ['UTF-8', Buffer.from('Größe;5 €'), { firstLines: 'Größe;5 €' }],
  ['UTF-16', Buffer.from('\ufeffGröße', 'utf16le'), { firstLines: 'Größe' }],
  ['UTF-16 without a mark', Buffer.from('a;b\nЖ;2', 'utf16le'), { firstLines: 'a;b\nЖ;2' }],
  ['UTF-8, cut within a character', Buffer.from(long), { firstLines: 'Größe\n' }],
  [
    'an encoding that only the person knows',
    Buffer.from([0x47, 0x72, 0xf6, 0xdf, 0x65]),
    { firstLines: '', bytes: 'Größe' },
  ],
])('the beginning of a file in %s', async (_encoding, bytes, found) => {
  const folder = await mkdtemp(join(tmpdir(), 'kivora-first-'));
  await writeFile(join(folder, 'a.csv'), bytes);
  expect(await firstLines(join(folder, 'a.csv'))).toEqual(found);
  await rm(folder, { recursive: true });
});
