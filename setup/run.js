// Runs a TypeScript file: node setup/run.js <file>
import { rm } from 'node:fs/promises';
import { dirname, join, resolve } from 'node:path';
import { argv, chdir, pid } from 'node:process';
import { fileURLToPath, pathToFileURL } from 'node:url';
import { build } from 'esbuild';

const script = resolve(argv[2] ?? '');
const project = dirname(dirname(fileURLToPath(import.meta.url)));
chdir(project);
// Inside the project, where the packages are found.
const outfile = join(project, `build/run-${pid}.js`);
await build({
  entryPoints: [script],
  outfile,
  bundle: true,
  format: 'esm',
  platform: 'node',
  packages: 'external',
  sourcemap: 'inline',
});
try {
  await import(pathToFileURL(outfile).href);
} finally {
  await rm(outfile, { force: true });
}
