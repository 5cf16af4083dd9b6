// Answers the workbench over a socket of this machine instead of standard streams: one message holds one line.
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { join } from 'node:path';
import { createInterface } from 'node:readline';
import { WebSocketServer } from 'ws';

const { KIVORA_TOKEN: token, ...env } = process.env;
const session = spawn('sh', [join(import.meta.dirname, 'start.sh')], {
  env,
  stdio: ['pipe', 'pipe', 'inherit'],
});
session.on('close', (code) => process.exit(code ?? 1));
process.stdin.on('end', () => session.stdin.end()).resume();

/** @type {import('ws').WebSocket | undefined} */
let workbench;
/** @type {string[]} */
const unheard = [];
createInterface({ input: session.stdout }).on('line', (line) => {
  if (workbench) workbench.send(line);
  else unheard.push(line);
});

// Pages of a browser name their origin; none of them has any business here.
const server = new WebSocketServer({ host: '127.0.0.1', port: 8765, verifyClient: ({ origin }) => !origin });
server.on('connection', async (socket) => {
  const [first] = await once(socket, 'message');
  if (!token || String(first) !== `init ${token}`) return socket.close();
  workbench = socket;
  for (const line of unheard.splice(0)) socket.send(line);
  socket.on('message', (line) => session.stdin.write(`${line}\n`));
  socket.on('close', () => {
    workbench = undefined;
  });
});
