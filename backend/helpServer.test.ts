import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { afterAll, expect, test } from 'vitest';

const server = spawn('Rscript', ['--vanilla', 'backend/helpServer.R', `${process.pid}`]);
afterAll(() => server.kill());

test('help pages, which can run examples, open for the person and for no page of the web', async () => {
  const [port] = await once(server.stdout, 'data');
  const ask = async (from: string) => {
    const page = `http://127.0.0.1:${Number(port)}/library/base/html/paste.html`;
    return (await fetch(page, { headers: { 'Sec-Fetch-Site': from } })).status;
  };
  expect([await ask('none'), await ask('same-origin'), await ask('cross-site')]).toEqual([200, 200, 403]);
});
