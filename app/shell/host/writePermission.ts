import { mkdtemp, rmdir } from 'node:fs/promises';
import { join } from 'node:path';

/** Whether files can be written into a folder; tried with a folder of our own, so that nothing there is touched. */
export async function hasWritePermission(folder: string) {
  try {
    await rmdir(await mkdtemp(join(folder, '.kivora-')));
    return true;
  } catch {
    return false;
  }
}
