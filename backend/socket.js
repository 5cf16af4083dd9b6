// Answers the workbench over a socket of this machine instead of standard streams: one message holds one line.
import { spawn } from 'node:child_process';
import { join } from 'node:path';
import { WebSocketServer } from 'ws';

const { KIVORA_TOKEN: token, KIVORA_PORT: port, ...env } = process.env;
const session = spawn('sh', [join(import.meta.dirname, 'start.sh')], {
  env,
  stdio: ['pipe', 'pipe', 'inherit'],
});
session.on('close', (code) => process.exit(code ?? 1));
process.on('SIGINT', () => session.kill('SIGINT'));
process.stdin.on('end', () => session.stdin.end()).resume();

/** @type {import('ws').WebSocket | undefined} */
let workbench;
/** @type {string[]} */
const unheard = [];
let rest = '';
// Node's own reader of lines would also end them at signs that texts may hold.
session.stdout.setEncoding('utf8').on('data', (text) => {
  const lines = `${rest}${text}`.split('\n');
  rest = lines.pop() ?? '';
  for (const line of lines) {
    if (workbench) workbench.send(line);
    else unheard.push(line);
  }
});

// Pages of a browser name their origin; none of them has any business here.
const server = new WebSocketServer({
  host: '127.0.0.1',
  port: Number(port),
  verifyClient: ({ origin }) => !origin,
});
server.on('connection', (socket) => {
  // Whoever breaks the protocol loses the connection, and the session goes on.
  socket.on('error', () => socket.terminate());
  socket.once('message', (first) => {
    if (!token || String(first) !== `init ${token}`) return socket.close();
    workbench = socket;
    for (const line of unheard.splice(0)) socket.send(line);
    socket.on('message', (line) => session.stdin.write(`${line}\n`));
    socket.on('close', () => {
      if (workbench === socket) workbench = undefined;
    });
  });
});
