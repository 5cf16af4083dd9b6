// Finds the program's dialogs, and writes the list that the ribbon reads (app/dialogs/index.ts), so that the window
// loads none of them before it is opened.
import { readdirSync } from 'node:fs';
import { dirname, join, resolve } from 'node:path';
import { build } from 'esbuild';

/**
 * A dialog's file below app/dialogs/, the path that menu files name it with, and its ribbon entry.
 * @typedef {{ file: string, path: string, entry: { modal: string } }} FoundDialog
 */

/**
 * @param {Promise<FoundDialog[]>} dialogs
 * @returns {import('esbuild').Plugin}
 */
export const dialogList = (dialogs) => ({
  name: 'dialog list',
  setup({ initialOptions, onLoad }) {
    const folder = join(initialOptions.absWorkingDir ?? '.', 'app/dialogs');
    onLoad({ filter: /app[\\/]dialogs[\\/]index\.ts$/ }, async () => {
      const lines = (await dialogs).map(
        ({ file, path, entry }) =>
          `${JSON.stringify(path)}: { entry: ${JSON.stringify(entry)}, load: () => import("./${file}") },`,
      );
      return { contents: `export const dialogs = {\n${lines.join('\n')}\n};`, resolveDir: folder };
    });
  },
});

/**
 * Builds, and where files have errors, builds again without them: they cost only the dialogs that need them.
 * @param {import('esbuild').BuildOptions} options
 */
async function buildWhatCanBe(options) {
  /** @type {Map<string, string>} */
  const broken = new Map();
  /** @type {import('esbuild').Plugin} */
  const leaveOut = {
    name: 'leave out',
    setup: ({ onLoad }) =>
      onLoad({ filter: /app[\\/]dialogs[\\/]/ }, ({ path }) => {
        const error = broken.get(path);
        return error === undefined ? undefined : { contents: `throw ${JSON.stringify(error)}` };
      }),
  };
  for (;;) {
    try {
      return await build({ ...options, plugins: [leaveOut] });
    } catch (error) {
      const { errors = [] } = /** @type {import('esbuild').BuildFailure} */ (error);
      const known = broken.size;
      for (const { location, text } of errors)
        if (location) broken.set(resolve(location.file), `${location.file}:${location.line}: ${text}`);
      if (broken.size === known) throw error;
    }
  }
}

/**
 * Loads each dialog outside the window and takes its ribbon entry. Files without a dialog are left out; one that
 * cannot be loaded is reported and costs the others nothing.
 * @param {string} project
 * @returns {Promise<FoundDialog[]>}
 */
export async function findDialogs(project) {
  const folder = join(project, 'app/dialogs');
  const files = readdirSync(folder, { recursive: true, encoding: 'utf8' })
    .map((file) => file.replaceAll('\\', '/'))
    .filter((file) => /^(?!base\/).+\/.+(?<!\.test)\.[tj]s$/.test(file))
    .sort();
  const result = await buildWhatCanBe({
    stdin: {
      contents: `
        import * as kit from '../controls/classes';
        import { entriesOf, baseModal } from './base/entry';
        Object.assign(globalThis, kit, { baseModal });
        const modules = { ${files.map((file) => `${JSON.stringify(file)}: () => import("./${file}")`).join(',')} };
        export const entries = [];
        for (const [file, load] of Object.entries(modules)) {
          try {
            for (const entry of entriesOf(await load())) entries.push([file, entry]);
          } catch (error) {
            console.error('The dialog "' + file + '" cannot be loaded: ' + error);
          }
        }`,
      resolveDir: folder,
      loader: 'js',
    },
    bundle: true,
    write: false,
    format: 'esm',
    platform: 'node',
    logLevel: 'silent',
    loader: { '.css': 'empty', '.svg': 'empty' },
  });
  const code = result.outputFiles?.[0]?.text ?? '';
  const { entries } = await import(`data:text/javascript;base64,${Buffer.from(code).toString('base64')}`);
  return entries.map((/** @type {[string, FoundDialog['entry']]} */ [file, entry]) => ({
    file,
    path: `./dialogs/${dirname(file)}/${entry.modal}`,
    entry,
  }));
}
