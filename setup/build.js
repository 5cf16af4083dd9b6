// Bundles the host and the pages into the folder given.
import { cp, mkdir, readFile, rm, writeFile } from 'node:fs/promises';
import { basename, dirname, join } from 'node:path';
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
  const [{ metafile }] = await Promise.all([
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
      metafile: true,
    }),
    build({
      ...shared,
      entryPoints: ['app/host/main.ts'],
      outfile: join(folder, 'host.js'),
      platform: 'node',
      packages: 'external',
    }),
    cp(join(project, 'app/window/encodings.JSON'), join(folder, 'window/encodings.JSON')),
  ]);
  await writeFile(join(folder, 'window/index.html'), await writePage(metafile));
  const { menu, problems } = composeMenu(project, await dialogs);
  for (const problem of problems) console.warn(problem);
  await writeFile(join(folder, 'dialogs.json'), JSON.stringify({ menu }));
}

/**
 * The window's page. It names all scripts that it begins with: else the browser would hear of them one after the other.
 * @param {import('esbuild').Metafile} metafile
 */
async function writePage({ outputs }) {
  const start = Object.keys(outputs).find((path) => path.endsWith('/start.js')) ?? '';
  const scripts = new Set([start]);
  // A set hands out what joins it on the way.
  for (const script of scripts)
    for (const { kind, path } of outputs[script]?.imports ?? [])
      if (kind === 'import-statement') scripts.add(path);
  const links = [...scripts].map((script) => `<link rel="modulepreload" href="${basename(script)}" />\n    `);
  const page = await readFile(join(project, 'app/window/index.html'), 'utf8');
  return page.replace('<script', `${links.join('')}<script`);
}

const [, , folder = '', ...scripts] = argv;
await buildProgram(folder, scripts);
