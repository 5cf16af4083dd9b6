import { access, readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { replaceFile } from '../shell/host/files';

const exists = (path: string) =>
  access(path).then(
    () => true,
    () => false,
  );

/** Gives each person a marketplace file of their own, and says where the one in use is. */
export async function copyMarketplace(applicationFolder: string, userData: string) {
  const source = join(applicationFolder, 'marketplace.json');
  const target = join(userData, 'marketplace.json');
  if (await exists(target)) return target;
  if (!(await exists(source))) return source;
  await replaceFile(target, await readFile(source));
  return target;
}
