// Runs a TypeScript file: node setup/run.js <file>
import { mkdirSync, mkdtempSync, rmSync } from 'node:fs';
import { join, resolve } from 'node:path';
import { argv } from 'node:process';
import { pathToFileURL } from 'node:url';
import { prepare } from './prepare.js';
import { project } from './programs.js';

const script = resolve(argv[2] ?? '');
await prepare({ forTests: true });
const { build } = await import('esbuild');
mkdirSync('build', { recursive: true });
// Inside the project, where the packages are found.
const folder = mkdtempSync(join(project, 'build/run-'));
process.on('exit', () => rmSync(folder, { recursive: true, force: true }));

const outfile = join(folder, 'script.js');
await build({
  entryPoints: [script],
  outfile,
  bundle: true,
  format: 'esm',
  platform: 'node',
  packages: 'external',
  sourcemap: 'inline',
  loader: { '.svg': 'dataurl' },
});
await import(pathToFileURL(outfile).href);
