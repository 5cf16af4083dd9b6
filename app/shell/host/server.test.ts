import { mkdir, mkdtemp, rm, writeFile } from 'node:fs/promises';
import { get, type IncomingMessage } from 'node:http';
import { connect, type Socket } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { text } from 'node:stream/consumers';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { WebSocket } from 'ws';
import { startServer } from './server';

let folder: string;
let server: Awaited<ReturnType<typeof startServer>>;
let cookie: string;
const host = () => new URL(server.base).host;
const root = () => new URL(server.base).pathname;

beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'kivora-door-'));
  await mkdir(join(folder, 'pages'));
  await mkdir(join(folder, 'plots'));
  await writeFile(join(folder, 'secret.txt'), 'secret');
  await writeFile(join(folder, 'pages', 'index.html'), 'page');
  await writeFile(join(folder, 'plots', 'a b.svg'), 'plot');
  server = await startServer('Test', join(folder, 'pages'), (socket, id) => {
    socket.send(`page ${id}`);
    let before = 'settled';
    socket.on('message', async () => {
      socket.send(before);
      before = 'still open';
      await null;
      before = 'settled';
    });
  });
  server.serveFolder('/plots/', join(folder, 'plots'));
  cookie = `${server.cookie.name}=${server.cookie.value}`;
});

afterAll(async () => {
  await server.end();
  await rm(folder, { recursive: true });
});

async function ask(path: string, headers: Record<string, string> = {}) {
  const { port } = new URL(server.base);
  const response = await new Promise<IncomingMessage>((resolve, reject) => {
    get({ port, host: '127.0.0.1', path, headers: { Host: host(), ...headers } }, resolve).on(
      'error',
      reject,
    );
  });
  return { status: response.statusCode, headers: response.headers, body: await text(response) };
}

test('the printed address lets a browser in and leaves the key out of the address bar', async () => {
  const { pathname, search } = new URL(server.address('/index.html'));
  const { status, headers } = await ask(pathname + search);
  expect(status).toBe(303);
  expect(headers.location).toBe(pathname);
  expect(headers['set-cookie']?.[0]).toMatch(`${cookie}; HttpOnly`);
  // Another port of this machine gets the cookie only where this path is known.
  expect(headers['set-cookie']?.[0]).toMatch(/; Path=\/[\w-]{22}$/);
});

test.each([
  ['/index.html', 200, 'page'],
  ['/', 200, 'page'],
  ['/plots/a%20b.svg', 200, 'plot'],
  ['/missing.html', 404, ''],
  ['/../secret.txt', 403, ''],
  ['/%2e%2e/index.html', 403, ''],
  ['/plots/..%2f..%2fsecret.txt', 404, ''],
  ['/%zz', 400, ''],
])('a holder of the key who asks for %s gets %i', async (path, status, body) => {
  const answer = await ask(root() + path, { Cookie: cookie });
  expect(answer.status).toBe(status);
  if (body) expect(answer.body).toBe(body);
});

test('one file of a folder is served, under any name', async () => {
  const file = join(folder, 'a #1 50%.js');
  await writeFile(file, 'module');
  const address = server.serveFile(file);
  expect(await ask(address, { Cookie: cookie })).toMatchObject({ status: 200, body: 'module' });
  expect((await ask(address.replace(/[^/]+$/, 'secret.txt'), { Cookie: cookie })).status).toBe(404);
});

test.each([
  ['nobody', () => ({})],
  ['a wrong key', () => ({ Cookie: `${server.cookie.name}=${'x'.repeat(server.cookie.value.length)}` })],
  ['a name that leads here', () => ({ Cookie: cookie, Host: 'evil.example' })],
])('%s gets nothing', async (_, headers) => {
  expect((await ask(`${root()}/index.html`, headers())).status).toBe(403);
});

test.each([
  ['the page itself', () => ({ Cookie: cookie, Origin: new URL(server.base).origin }), 'page 7'],
  [
    'a page through a tunnel',
    () => ({ Cookie: cookie, Host: 'localhost:9', Origin: 'http://localhost:9' }),
    'page 7',
  ],
  ['a page of someone else', () => ({ Cookie: cookie, Origin: 'http://evil.example' }), 'refused'],
  ['a program without the key', () => ({ Origin: new URL(server.base).origin }), 'refused'],
])('the message line of %s', async (_, headers, expected) => {
  const socket = new WebSocket(`ws://${host()}${root()}/index.html?id=7`, { headers: headers() });
  const first = await new Promise((resolve) => {
    socket.on('message', (data) => resolve(String(data)));
    socket.on('error', () => resolve('refused'));
  });
  socket.terminate();
  expect(first).toBe(expected);
});

test('what one message has settled is so when the next one is heard, even if they arrive together', async () => {
  const headers = { Cookie: cookie, Origin: new URL(server.base).origin };
  const socket = new WebSocket(`ws://${host()}${root()}/index.html`, { headers });
  const heard: string[] = [];
  socket.on('message', (data) => heard.push(String(data)));
  await new Promise((open) => socket.on('open', open));
  const carrier = Reflect.get(socket, '_socket') as Socket;
  carrier.cork();
  for (const text of ['one', 'two', 'three']) socket.send(text);
  carrier.uncork();
  await expect.poll(() => heard.slice(1)).toEqual(['settled', 'settled', 'settled']);
  socket.terminate();
});

test('who knocks at the message line and breaks off leaves the program running', async () => {
  const { port } = new URL(server.base);
  const knock = `GET / HTTP/1.1\r\nHost: ${host()}\r\nConnection: Upgrade\r\nUpgrade: websocket\r\n\r\n`;
  for (let times = 0; times < 20; times++)
    await new Promise((gone) => {
      const visitor = connect(Number(port), '127.0.0.1', () =>
        visitor.write(knock, () => visitor.resetAndDestroy()),
      );
      visitor.on('close', gone);
    });
  expect((await ask(`${root()}/index.html`, { Cookie: cookie })).status).toBe(200);
});
