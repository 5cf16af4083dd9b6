import { execFileSync, spawnSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { existsSync, mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { afterAll, expect, test, vi } from 'vitest';
import { writeCodeFor } from '../app/dialogs/base/construct';
import { updateKivoraPackage } from '../app/dialogs/help/updateKivoraPackage';

const folder = vi.hoisted(() => `/tmp/kivora-update-${process.pid}`);
vi.mock('../app/dialogs/help/addresses', () => ({ companionPackage: `file://${folder}/hello_1.0.tar.gz` }));
afterAll(() => rmSync(folder, { recursive: true, force: true }));

test('only the archive that was published is installed', () => {
  const archive = join(folder, 'hello_1.0.tar.gz');
  const library = join(folder, 'library');
  mkdirSync(join(folder, 'hello'), { recursive: true });
  mkdirSync(library);
  writeFileSync(
    join(folder, 'hello/DESCRIPTION'),
    'Package: hello\nVersion: 1.0\nTitle: Hello\nLicense: GPL-3\n',
  );
  writeFileSync(join(folder, 'hello/NAMESPACE'), '');
  execFileSync('tar', ['-czf', archive, '-C', folder, 'hello']);

  const [code = ''] = writeCodeFor(updateKivoraPackage, { label2: library });
  const update = (checksum: string) => {
    writeFileSync(`${archive}.sha256`, `${checksum}  hello_1.0.tar.gz\n`);
    return spawnSync('Rscript', ['-e', code], { encoding: 'utf8' }).stderr;
  };
  expect(update('0'.repeat(64))).toContain('not the one that was published');
  expect(existsSync(join(library, 'hello'))).toBe(false);
  update(createHash('sha256').update(readFileSync(archive)).digest('hex'));
  expect(existsSync(join(library, 'hello'))).toBe(true);
});
