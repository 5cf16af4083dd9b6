import { createPublicKey, verify } from 'node:crypto';
import { readFile } from 'node:fs/promises';
import { replaceFile } from '../../shell/host/replaceFile';
import { type CoreModule, versionOf } from './coreModules';

interface Release {
  tag_name: string;
  assets: { name: string; browser_download_url: string }[];
}

async function get(address: string, seconds: number): Promise<Response> {
  const answer = await fetch(address, { signal: AbortSignal.timeout(seconds * 1000) });
  if (!answer.ok) throw new Error(`${address} answers ${answer.status}.`);
  return answer;
}

/** The newest release of a repository; drafts of a version don't count. */
export async function newestRelease(releases: Release[]): Promise<Release | undefined> {
  const { prerelease, rcompare, valid } = await import('semver');
  const tags = releases.map(({ tag_name }) => tag_name).filter((tag) => valid(tag) && !prerelease(tag));
  const [newest] = tags.sort(rcompare);
  return releases.find(({ tag_name }) => tag_name === newest);
}

/**
 * Puts a release's archive in the place of the installed one, if the module's own publisher has signed it. The
 * signature (Ed25519, in base64) stands beside the archive, in a file with ".sig" at the end of its name.
 */
async function installPackage(
  { path, key }: CoreModule,
  { tag_name, assets: [archive, ...others] }: Release,
) {
  const signature = others.find(({ name }) => name === `${archive?.name}.sig`);
  if (!key || !archive || !signature) throw new Error('It is not signed.');
  const content = Buffer.from(await (await get(archive.browser_download_url, 120)).arrayBuffer());
  const signed = Buffer.from(await (await get(signature.browser_download_url, 10)).text(), 'base64');
  if (!verify(null, content, createPublicKey(key), signed)) throw new Error('Its signature is not valid.');
  // An old archive with an old signature must not pass for this release.
  const { eq } = await import('semver');
  if (!eq(await versionOf(content), tag_name)) throw new Error('It holds another version.');
  await replaceFile(path, content);
}

interface Surroundings {
  /** Where repositories list their releases. */
  host: string;
  notice: (message: string) => void;
  log: (message: string) => void;
}

/** Installs newer releases of the modules. Gives whether there were any. */
export async function updatePackages(modules: CoreModule[], { host, notice, log }: Surroundings) {
  let updated = false;
  if (modules.length) notice('Checking for updates...');
  for (const module of modules) {
    const { name, path, remote, update } = module;
    try {
      const { gt } = await import('semver');
      const installed = await versionOf(await readFile(path).catch(() => new Uint8Array()));
      const release = await newestRelease(
        (await (await get(`${host}/repos/${remote.trim()}/releases`, 10)).json()) as Release[],
      );
      if (!release || !gt(release.tag_name, installed)) continue;
      if (update !== 'auto') {
        log(`${name} ${release.tag_name} is available.`);
        continue;
      }
      notice(`Updating ${name}...`);
      await installPackage(module, release);
      notice(`Update of ${name} done`);
      updated = true;
    } catch (error) {
      log(`${name} was not updated: ${(error as Error).message}`);
    }
  }
  return updated;
}
