import { randomUUID } from 'node:crypto';
import { mkdir, readdir, readFile, rename, rm, stat, writeFile } from 'node:fs/promises';
import { homedir } from 'node:os';
import { dirname, join, resolve } from 'node:path';
import type { Readable } from 'node:stream';
import type { DesktopHostCalls, FileContent } from '../../shared/desktop';
import type { Handlers } from '../../shared/link';

async function describe(folder: string, name: string) {
  const found = await stat(join(folder, name)).catch(() => undefined);
  return {
    name,
    folder: found?.isDirectory() ?? false,
    size: found?.size ?? 0,
    changed: found?.mtimeMs ?? 0,
  };
}

/** Writes beside the target, then renames: a write that fails halfway leaves the old file whole. */
export async function replaceFile(path: string, content: string | Uint8Array | Readable) {
  const beside = `${path}.${randomUUID().slice(0, 8)}.new`;
  try {
    await writeFile(beside, content);
    await rename(beside, path);
  } catch (error) {
    await rm(beside, { force: true });
    throw error;
  }
}

const fromWire = (content: FileContent) =>
  'text' in content ? content.text : Buffer.from(content.base64, 'base64');

let lastFolder = homedir();

export const fileHandlers = {
  async listFolder({ path }) {
    const folder = resolve(path ?? lastFolder);
    const names = await readdir(folder);
    lastFolder = folder;
    const parent = dirname(folder);
    return {
      path: folder,
      parent: parent === folder ? null : parent,
      entries: await Promise.all(names.map((name) => describe(folder, name))),
    };
  },
  listPlaces: () => [{ name: 'Home', path: homedir() }],
  async makeFolder({ path }) {
    await mkdir(path);
  },
  async readFile({ path }) {
    return { base64: (await readFile(path)).toString('base64') };
  },
  writeFile: ({ path, content }) => replaceFile(path, fromWire(content)),
} satisfies Partial<Handlers<DesktopHostCalls>>;
