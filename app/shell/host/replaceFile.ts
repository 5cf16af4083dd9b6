import { randomUUID } from 'node:crypto';
import { chmod, realpath, rename, rm, stat, writeFile } from 'node:fs/promises';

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
export async function trying<Result>(action: string, path: string, work: Promise<Result>): Promise<Result> {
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
