import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, expect, test } from 'vitest';

const folder = mkdtempSync(join(tmpdir(), 'kivora-help-'));
const server = spawn('Rscript', ['--vanilla', 'backend/helpServer.R', `${process.pid}`, folder]);
afterAll(() => {
  server.kill();
  rmSync(folder, { recursive: true });
});

test('help pages open with a ticket, once, and for nobody else', async () => {
  const [port] = await once(server.stdout, 'data');
  const ask = (path: string) => fetch(`http://127.0.0.1:${Number(port)}${path}`);
  writeFileSync(join(folder, 'ticket1'), '/library/base/html/paste.html');
  const page = await ask('/ticket1');
  expect(await page.text()).toContain('Concatenate Strings');

  // What stands on the page goes on from there, also where it is named by its whole path.
  const key = new URL(page.url).pathname.split('/')[1];
  for (const path of ['doc/html/Search?pattern=paste&fields.title=1', 'doc/html/SearchOn.html']) {
    const text = await (await ask(`/${key}/${path}`)).text();
    const found = [...text.matchAll(/href="(\/[^"]*)"/g)].map(([, path = '']) => path);
    expect(found).not.toEqual([]);
    expect(found.filter((path) => !path.startsWith(`/${key}/`))).toEqual([]);
  }

  const others = ['/ticket1', '/library/base/html/paste.html', '/doc/..%2f..%2fCOPYING', '/session/ticket1'];
  const answers = await Promise.all(others.map(ask));
  expect(answers.map(({ status }) => status)).toEqual([403, 403, 403, 403]);
});
