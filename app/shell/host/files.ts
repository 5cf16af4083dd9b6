import { randomUUID } from 'node:crypto';
import { existsSync } from 'node:fs';
import { chmod, mkdir, readdir, readFile, realpath, rename, rm, stat, writeFile } from 'node:fs/promises';
import { homedir } from 'node:os';
import { dirname, join, resolve } from 'node:path';
import type { DesktopHostCalls, FileContent, FolderEntry, FoundPath } from '../../shared/desktop';
import type { Handlers } from '../../shared/link';
import type { pickerPlaces } from './places';

const reasons: Record<string, string> = {
  EACCES: 'you have no right to do that',
  EPERM: 'you have no right to do that',
  EROFS: 'the disk can only be read',
  ENOSPC: 'the disk is full',
  EDQUOT: 'your share of the disk is full',
  ENOENT: 'it does not exist',
  ENOTDIR: 'it is not a folder',
  EISDIR: 'it is a folder',
  EEXIST: 'it exists already',
};

/** Says in the person's words what failed. */
async function trying<Result>(action: string, path: string, work: Promise<Result>): Promise<Result> {
  try {
    return await work;
  } catch (error) {
    const { code = '', message } = error as NodeJS.ErrnoException;
    throw new Error(`Can't ${action} "${path}": ${reasons[code] ?? message}.`, { cause: error });
  }
}

/** Writes beside the target, then renames: a write that fails halfway leaves the old file whole. */
export async function replaceFile(path: string, content: string | Uint8Array) {
  const target = await realpath(path).catch(() => path);
  const mode = await stat(target).then(
    (old) => old.mode,
    () => undefined,
  );
  const beside = `${target}.${randomUUID().slice(0, 8)}.new`;
  const write = async () => {
    await writeFile(beside, content, { mode });
    // The process may hold back rights of new files.
    if (mode !== undefined) await chmod(beside, mode);
    await rename(beside, target);
  };
  await trying('save', path, write()).finally(() => rm(beside, { force: true }));
}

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
