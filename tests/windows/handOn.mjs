// Runs under Wine in the place of R, and hands everything on to that of this machine, which realR.ts starts.
import { readFileSync, writeSync } from 'node:fs';
import { createConnection } from 'node:net';
import { join } from 'node:path';
import { createInterface } from 'node:readline';

const port = Number(readFileSync(join(import.meta.dirname, 'port'), 'utf8'));
const socket = createConnection(port, '127.0.0.1');
const send = (message) => socket.write(`${JSON.stringify(message)}\n`);

const [, , program, ...parameters] = process.argv;
send({ program, parameters, folder: process.cwd(), variables: process.env });
process.stdin.on('data', (text) => send({ text: `${text}` }));
process.stdin.on('end', () => send({ ended: true }));
process.on('SIGBREAK', () => send({ signal: 'SIGINT' }));
createInterface({ input: socket }).on('line', (line) => {
  const { stream, data, code } = JSON.parse(line);
  if (stream) writeSync(stream, Buffer.from(data, 'base64'));
  else process.exit(code);
});
