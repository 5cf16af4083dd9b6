import { once } from 'node:events';
import { type AddressInfo, createServer } from 'node:net';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { WebSocket } from 'ws';
import { BackendSession } from '../app/host/backend/session';
import { SocketShell } from '../app/host/backend/socketShell';

test('a session can be reached over a socket, by the workbench alone', async () => {
  const { PATH = '', HOME = '' } = process.env;
  const env = { PATH, HOME, LANG: 'C.UTF-8', R_LIBS: join(process.cwd(), 'library') };
  // The usual port may be taken, such as by another run of the tests.
  const free = createServer().listen(0, '127.0.0.1');
  await once(free, 'listening');
  const { port } = free.address() as AddressInfo;
  free.close();
  const said: unknown[] = [];
  const session = new BackendSession(
    () => new SocketShell('backend/socket.js', { env }, process.execPath, port),
  );
  const other = () => {
    throw new Error('The session has ended.');
  };
  session.listener = {
    message: (message) => void said.push(message),
    stderr: () => {},
    log: () => {},
    ended: other,
  };
  await session.ask('r', { cmd: 'cat("token:", Sys.getenv("KIVORA_TOKEN"), "\u2028.")', parent_id: 'a' });
  expect(said).toContainEqual(expect.objectContaining({ parent_id: 'a', message: 'token:  \u2028.' }));

  const stranger = new WebSocket(`ws://127.0.0.1:${port}`);
  stranger.on('open', () => stranger.send('r {"cmd":"1"}'));
  stranger.on('message', other);
  await once(stranger, 'close');
  const page = new WebSocket(`ws://127.0.0.1:${port}`, { origin: 'http://127.0.0.1' });
  expect(`${await once(page, 'error').catch((error) => error)}`).toContain('401');
  await session.stop();
});
