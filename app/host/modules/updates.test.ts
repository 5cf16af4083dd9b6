import { generateKeyPairSync, sign } from 'node:crypto';
import { mkdtemp, readFile, rm, writeFile } from 'node:fs/promises';
import { createServer, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { strToU8, zipSync } from 'fflate';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { type CoreModule, serveModule, versionOf } from './coreModules';
import { newestRelease, updatePackages } from './updates';

const archive = (version: string) =>
  zipSync({ 'package.json': strToU8(JSON.stringify({ version })), 'lib/index.js': strToU8('export {}') });

const { publicKey, privateKey } = generateKeyPairSync('ed25519');
const key = `${publicKey.export({ type: 'spki', format: 'pem' })}`;
const signed = (content: Uint8Array) => sign(null, content, privateKey).toString('base64');

let folder: string;
let server: Server;
let host: string;
/** What the server has, by path. */
let files: Record<string, string | Uint8Array>;

beforeEach(async () => {
  folder = await mkdtemp(join(tmpdir(), 'kivora-modules-'));
  files = {};
  server = createServer(({ url = '' }, response) => {
    response.writeHead(files[url] === undefined ? 404 : 200).end(files[url]);
  });
  await new Promise<void>((listening) => server.listen(0, '127.0.0.1', listening));
  host = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
});
afterEach(async () => {
  server.close();
  await rm(folder, { recursive: true });
});

/** Publishes a release; with a signature unless that is empty. */
function publish(tag_name: string, content: Uint8Array, signature = signed(content)) {
  const names = signature ? ['kit.zip', 'kit.zip.sig'] : ['kit.zip'];
  const assets = names.map((name) => ({ name, browser_download_url: `${host}/${name}` }));
  files = {
    '/repos/ann/kit/releases': JSON.stringify([{ tag_name, assets }]),
    '/kit.zip': content,
    '/kit.zip.sig': signature,
  };
}

async function update(changed: Partial<CoreModule> = {}) {
  const path = join(folder, 'kit.zip');
  await writeFile(path, archive('1.0.6'));
  const module: CoreModule = {
    name: 'kit',
    path,
    importpath: '',
    devimportpath: '',
    remote: ' ann/kit ',
    update: 'auto',
    key,
    ...changed,
  };
  const notices: string[] = [];
  const log: string[] = [];
  const updated = await updatePackages([module], {
    host,
    notice: (message) => notices.push(message),
    log: (message) => log.push(message),
  });
  return { updated, installed: await versionOf(await readFile(path)), notices, log };
}

test('a newer release that its publisher has signed takes the place of the archive', async () => {
  publish('v1.0.7', archive('1.0.7'));
  expect(await update()).toMatchObject({
    updated: true,
    installed: '1.0.7',
    notices: ['Checking for updates...', 'Updating kit...', 'Update of kit done'],
  });
});

test.each<[string, () => void, Partial<CoreModule>?]>([
  ['no signature', () => publish('1.0.7', archive('1.0.7'), '')],
  ['the signature of another archive', () => publish('1.0.7', archive('1.0.7'), signed(archive('1.0.8')))],
  ['no key to check it with', () => publish('1.0.7', archive('1.0.7')), { key: undefined }],
  ['an old archive under a new tag', () => publish('1.0.8', archive('1.0.7'))],
  ['the version that is installed', () => publish('1.0.6', archive('1.0.6'))],
  ['a listing that cannot be read', () => {}],
  ['a module that the person updates', () => publish('1.0.7', archive('1.0.7')), { update: 'manual' }],
])('%s: nothing is installed', async (_, prepare, changed) => {
  prepare();
  expect(await update(changed)).toMatchObject({ updated: false, installed: '1.0.6' });
});

test('the newest release is the highest version that is finished', async () => {
  const tags = ['1.0.6', 'latest', 'v1.0.7', '1.1.0-beta', '1.0.10'];
  const releases = tags.map((tag_name) => ({ tag_name, assets: [] }));
  expect((await newestRelease(releases))?.tag_name).toBe('1.0.10');
  expect(await newestRelease([])).toBeUndefined();
});

test('no entry of an archive is written outside its folder', async () => {
  const path = join(folder, 'evil.zip');
  await writeFile(path, zipSync({ '../../out.js': strToU8('1'), 'index.js': strToU8('2') }));
  const served: string[] = [];
  const module = { path, importpath: `${path}/index.js` } as CoreModule;
  const address = await serveModule(module, true, join(folder, 'a/b/0'), {
    serveFolder(...given) {
      served.push(...given);
      return given[0];
    },
  });
  expect([address, served]).toEqual(['/modules/0/index.js', ['/modules/0/', join(folder, 'a/b/0')]]);
  expect(await readFile(join(folder, 'a/b/0/out.js'), 'utf8')).toBe('1');
});
