import { existsSync } from 'node:fs';
import { mkdir, readdir, readFile, stat } from 'node:fs/promises';
import { homedir } from 'node:os';
import { dirname, join, resolve } from 'node:path';
import type { DesktopHostCalls, FileContent, FolderEntry, FoundPath } from '../../shared/desktop';
import type { Handlers } from '../../shared/link';
import type { pickerPlaces } from './places';
import { replaceFile, trying } from './replaceFile';

async function describe(folder: string, name: string): Promise<FolderEntry> {
  const found = await stat(join(folder, name)).catch(() => undefined);
  return {
    name,
    folder: found?.isDirectory() ?? false,
    size: found?.size ?? 0,
    changed: found?.mtimeMs ?? 0,
  };
}

async function listFolder(path: string) {
  const names = await trying('open', path, readdir(path));
  const parent = dirname(path);
  return {
    path,
    parent: parent === path ? null : parent,
    entries: await Promise.all(names.map((name) => describe(path, name))),
  };
}

/** Reads a typed path as people write them: with "~" for their own folder, or between quotes. */
async function findPath(folder: string, typed: string): Promise<FoundPath> {
  const plain = typed.replace(/^"(.*)"$/, '$1').replace(/^~(?=$|[\\/])/, homedir());
  const literal = resolve(folder, typed);
  const path = existsSync(literal) ? literal : resolve(folder, plain);
  const found = await stat(path).catch(() => undefined);
  if (found) return { path, kind: found.isDirectory() ? 'folder' : 'file' };
  const above = await stat(dirname(path)).catch(() => undefined);
  return { path, kind: above?.isDirectory() ? 'free' : 'nowhere' };
}

async function readContent(path: string): Promise<FileContent> {
  const bytes = await readFile(path);
  try {
    return { text: new TextDecoder('utf-8', { fatal: true }).decode(bytes) };
  } catch {
    return { base64: bytes.toString('base64') };
  }
}

const fromWire = (content: FileContent) =>
  'text' in content ? content.text : Buffer.from(content.base64, 'base64');

/** What a page may ask about files and folders. */
export const fileHandlers = (places: ReturnType<typeof pickerPlaces>) =>
  ({
    listFolder: async ({ path }) =>
      path ? listFolder(path) : listFolder(await places.last()).catch(() => listFolder(homedir())),
    listPlaces: places.list,
    findPath: ({ folder, typed }) => findPath(folder, typed),
    rememberFolder: ({ path }) => places.remember(path),
    async makeFolder({ path }) {
      await trying('make the folder', path, mkdir(path));
    },
    readFile: ({ path }) => trying('read', path, readContent(path)),
    writeFile: ({ path, content }) => replaceFile(path, fromWire(content)),
  }) satisfies Partial<Handlers<DesktopHostCalls>>;
