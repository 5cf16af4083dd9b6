import { randomBytes, timingSafeEqual } from 'node:crypto';
import { createReadStream } from 'node:fs';
import { stat } from 'node:fs/promises';
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { extname, join, normalize } from 'node:path';
import { type WebSocket, WebSocketServer } from 'ws';

const types: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.woff2': 'font/woff2',
  '.woff': 'font/woff',
};

/**
 * The window's door into this machine: it listens on the loopback address only, and serves pages, files and
 * the message line to whoever holds the key of this run.
 */
export async function startServer(
  pages: string,
  joined: (socket: WebSocket, page: string, id: string) => void,
) {
  const key = randomBytes(32).toString('base64url');
  const server = createServer((request, response) => void answer(request, response));
  await new Promise<void>((listening) => server.listen(0, '127.0.0.1', listening));
  const { port } = server.address() as AddressInfo;
  const host = `127.0.0.1:${port}`;
  const cookie = `kivora-${port}`;
  const folders = new Map<string, string>([['/', pages]]);

  const holdsKey = (given: string | null | undefined) =>
    !!given && given.length === key.length && timingSafeEqual(Buffer.from(given), Buffer.from(key));

  function trusted(request: IncomingMessage) {
    const shown = request.headers.cookie?.split('; ').find((pair) => pair.startsWith(`${cookie}=`));
    return request.headers.host === host && holdsKey(shown?.slice(cookie.length + 1));
  }

  async function answer(request: IncomingMessage, response: ServerResponse) {
    const url = new URL(request.url ?? '/', `http://${host}`);
    response.setHeader('Referrer-Policy', 'no-referrer');
    if (request.headers.host === host && holdsKey(url.searchParams.get('key'))) {
      response.setHeader('Set-Cookie', `${cookie}=${key}; HttpOnly; SameSite=Strict; Path=/`);
      response.writeHead(303, { Location: url.pathname }).end();
      return;
    }
    if (!trusted(request)) {
      response.writeHead(403).end('This address needs the key that the program printed when it started.');
      return;
    }
    await sendFile(decodeURIComponent(url.pathname), response);
  }

  async function sendFile(path: string, response: ServerResponse) {
    const prefix = [...folders.keys()].filter((known) => path.startsWith(known)).pop() ?? '/';
    const file = join(
      folders.get(prefix) as string,
      normalize(`/${path.slice(prefix.length) || 'index.html'}`),
    );
    const found = await stat(file).catch(() => undefined);
    if (!found?.isFile()) {
      response.writeHead(404).end('Not here.');
      return;
    }
    response.writeHead(200, {
      'Content-Type': types[extname(file)] ?? 'application/octet-stream',
      'Content-Length': found.size,
      'Content-Security-Policy':
        "default-src 'self'; img-src 'self' data: blob:; font-src 'self' data:; style-src 'self' 'unsafe-inline'",
      'Cache-Control': 'no-store',
    });
    createReadStream(file).pipe(response);
  }

  const sockets = new WebSocketServer({ noServer: true, maxPayload: 1 << 30 });
  server.on('upgrade', (request, socket, head) => {
    if (!trusted(request) || request.headers.origin !== `http://${host}`) {
      socket.destroy();
      return;
    }
    const { pathname, searchParams } = new URL(request.url ?? '/', `http://${host}`);
    sockets.handleUpgrade(request, socket, head, (joining) =>
      joined(joining, pathname, searchParams.get('id') ?? ''),
    );
  });

  return {
    /** The address that lets its reader in; it is shown to the person and kept out of every log. */
    address: (page: string) => `http://${host}${page}?key=${key}`,
    /** Serves the files of a folder below `prefix`, which begins and ends with a slash. */
    serveFolder: (prefix: string, folder: string) => folders.set(prefix, folder),
    close() {
      for (const socket of sockets.clients) socket.terminate();
      server.close();
      server.closeAllConnections();
    },
  };
}
