import { once } from 'node:events';
import { rmSync } from 'node:fs';
import { createConnection, createServer } from 'node:net';

/**
 * Waits until nobody else sets the program up, and gives what ends the turn. A turn is a socket, which the system takes
 * back however its program ends. Where there can be none, the set-up goes on without.
 * @param {string} address
 * @returns {Promise<() => void>}
 */
export async function takeTurn(address) {
  const server = createServer();
  const problem = await once(server.listen(address), 'listening').then(
    () => '',
    ({ code }) => code,
  );
  if (problem !== 'EADDRINUSE') return () => void (problem || server.close());

  const other = createConnection(address, () => console.log('Waiting for another start to end its set-up.'));
  // Whoever has the turn is too busy to answer. The connection breaks when it is over.
  const end = await once(other, 'close').catch(({ code }) => code);
  // It is somebody else's.
  if (end === 'EACCES' || end === 'EPERM') return () => {};
  // A program that was killed has left it.
  if (end === 'ECONNREFUSED') rmSync(address, { force: true });
  return takeTurn(address);
}
