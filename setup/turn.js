import { once } from 'node:events';
import { rmSync } from 'node:fs';
import { createConnection, createServer } from 'node:net';
import { join } from 'node:path';
import { chdir, platform } from 'node:process';
import { project } from './programs.js';

/**
 * Where the turns at a work in this project are taken.
 * @param {string} work
 */
export function addressOf(work) {
  // The address of a socket must be short. Windows has a place of its own for them.
  chdir(project);
  return platform === 'win32' ? join('\\\\?\\pipe', project, work) : `${work}.sock`;
}

/**
 * Waits until nobody else does this work, and gives what ends the turn. A turn is a socket, which the system takes
 * back however its program ends. Where there can be none, the work goes on without.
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
