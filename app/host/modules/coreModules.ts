import { mkdir, readFile, writeFile } from 'node:fs/promises';
import { basename, dirname, join, normalize } from 'node:path';
import type { Shell } from '../../shell/host/shell';

/** A script package that the window loads, with its releases elsewhere. */
export interface CoreModule {
  name: string;
  /** The archive, and the scripts to import in production and else. They may lie in the archive. */
  path: string;
  importpath: string;
  devimportpath: string;
  /** Owner and name of the repository whose releases hold newer archives. */
  remote: string;
  update: 'auto' | 'manual';
  /** The public key of whoever signs the archives, as PEM. Without one nothing is installed. */
  key?: string;
}

interface ModulePlaces {
  /** The user-data folder. */
  locals: string;
  appRoot: string;
}

/** The modules that are listed beside the program, with their paths filled in. */
export async function readModules(applicationFolder: string, places: ModulePlaces): Promise<CoreModule[]> {
  const { core } = JSON.parse(await readFile(join(applicationFolder, 'modules.json'), 'utf8'));
  const fill = (path: string) =>
    path.replace(/\{\{\s*(locals|appRoot)\s*\}\}/g, (_, name: keyof ModulePlaces) => places[name]);
  return core.map((module: CoreModule) => ({
    ...module,
    path: fill(module.path),
    importpath: fill(module.importpath),
    devimportpath: fill(module.devimportpath),
  }));
}

/** The version that an archive says it has. */
export async function versionOf(archive: Uint8Array): Promise<string> {
  try {
    const { strFromU8, unzipSync } = await import('fflate');
    const { 'package.json': description } = unzipSync(archive, {
      filter: ({ name }) => name === 'package.json',
    });
    return String(JSON.parse(strFromU8(description as Uint8Array)).version);
  } catch {
    return '0.0.0';
  }
}

/** Serves a module's script to the window, out of its archive where it lies in one. Gives its address. */
export async function serveModule(
  { path, importpath, devimportpath }: CoreModule,
  production: boolean,
  folder: string,
  shell: Pick<Shell, 'serveFolder'>,
): Promise<string> {
  const script = production ? importpath : devimportpath;
  const prefix = `/modules/${basename(folder)}/`;
  if (!script.startsWith(`${path}/`)) {
    return shell.serveFolder(prefix, dirname(script)) + basename(script);
  }
  // Loaded only where it is needed: it would hold up every start.
  const { unzipSync } = await import('fflate');
  for (const [name, content] of Object.entries(unzipSync(await readFile(path)))) {
    if (name.endsWith('/')) continue;
    // No entry may lead out of the folder.
    const file = join(folder, normalize(`/${name}`));
    await mkdir(dirname(file), { recursive: true });
    await writeFile(file, content);
  }
  return shell.serveFolder(prefix, folder) + script.slice(path.length + 1);
}
