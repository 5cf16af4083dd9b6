// Answers the workbench over a socket of this machine instead of standard streams: one message holds one line.
import { spawn } from 'node:child_process';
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
server.on('connection', (socket) => {
  socket.on('message', (line) => {
    if (socket === workbench) {
      session.stdin.write(`${line}\n`);
    } else if (token && String(line) === `init ${token}`) {
      workbench = socket;
      for (const waiting of unheard.splice(0)) socket.send(waiting);
    } else {
      socket.close();
    }
  });
  socket.on('close', () => {
    if (socket === workbench) workbench = undefined;
  });
});
