// Bundles the host and the pages into the folder given.
import { cp, mkdir, rm, writeFile } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import { argv } from 'node:process';
import { fileURLToPath } from 'node:url';
import { build } from 'esbuild';
import { dialogList, findDialogs } from './dialogList.js';
import { composeMenu } from './dialogMenu.js';

const project = dirname(dirname(fileURLToPath(import.meta.url)));

/**
 * Builds the program.
 * @param {string} folder lies inside the project, where the host finds its packages
 * @param {string[]} scripts further modules for the window, which share those of the program
 */
async function buildProgram(folder, scripts) {
  /** @type {import('esbuild').BuildOptions} */
  const shared = {
    absWorkingDir: project,
    bundle: true,
    format: 'esm',
    sourcemap: true,
    logLevel: 'warning',
  };
  await rm(folder, { recursive: true, force: true });
  await mkdir(join(folder, 'window'), { recursive: true });
  const dialogs = findDialogs(project);
  await Promise.all([
    build({
      ...shared,
      entryPoints: ['app/host/main.ts'],
      outfile: join(folder, 'host.js'),
      platform: 'node',
      packages: 'external',
    }),
    build({
      ...shared,
      entryPoints: ['app/window/start.ts', ...scripts],
      entryNames: '[name]',
      outdir: join(folder, 'window'),
      splitting: true,
      plugins: [dialogList(dialogs)],
      target: 'chrome120',
      loader: { '.woff2': 'file', '.woff': 'file', '.ttf': 'file', '.svg': 'file' },
      assetNames: 'assets/[name]-[hash]',
      minify: true,
    }),
    ...['index.html', 'encodings.JSON'].map((name) =>
      cp(join(project, 'app/window', name), join(folder, 'window', name)),
    ),
  ]);
  const { menu, problems } = composeMenu(project, await dialogs);
  for (const problem of problems) console.warn(problem);
  await writeFile(join(folder, 'dialogs.json'), JSON.stringify({ menu }));
}

const [, , folder = '', ...scripts] = argv;
await buildProgram(folder, scripts);
