import { existsSync } from 'node:fs';
import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { replaceFile } from '../shell/host/files';

/** Where the marketplace file in use is. A production build gives each person a copy of their own. */
export async function findMarketplace(applicationFolder: string, userData: string, production: boolean) {
  const source = join(applicationFolder, 'marketplace.json');
  const copy = join(userData, 'marketplace.json');
  if (!production) return source;
  if (existsSync(copy)) return copy;
  if (!existsSync(source)) return source;
  await replaceFile(copy, await readFile(source));
  return copy;
}
