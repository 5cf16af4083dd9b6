import { type ChildProcess, spawn } from 'node:child_process';
import { openSync } from 'node:fs';
import { writeFile } from 'node:fs/promises';
import { createServer, type Socket } from 'node:net';
import { basename, join } from 'node:path';
import { createInterface } from 'node:readline';

interface Wanted {
  program: string;
  parameters: string[];
  folder: string;
  variables: Record<string, string>;
}

/** Runs this machine's R for programs under Wine, whose folder is given: handOn.mjs says there what is wanted. */
export async function runRealR(root: string) {
  const server = createServer((socket) => serve(socket, root));
  await new Promise<void>((listening) => server.listen(0, '127.0.0.1', listening));
  const { port } = server.address() as { port: number };
  await writeFile(join(root, 'R/bin/x64/port'), `${port}`);
  server.unref();
}

function serve(socket: Socket, root: string) {
  let r: ChildProcess | undefined;
  const toHere = (path: string) =>
    path.replaceAll('\\', '/').replace(/^Z:/i, '').replace(/^C:/i, join(root, 'wine/drive_c'));
  /** Takes paths, also several and those behind "--library=", for what they mean here. */
  const translate = (text: string) =>
    text.replace(/(?<=^|=|;)[A-Z]:[\\/][^;]*/gi, toHere).replace(/;(?=\/)/g, ':');

  function start({ program, parameters, folder, variables }: Wanted) {
    const name = basename(toHere(program), '.exe');
    const environment = Object.entries(variables).map(([name, value]) => [name, translate(value)]);
    const { PATH, LANG } = process.env;
    const env = { ...Object.fromEntries(environment), PATH, LANG };
    const printed = env.KIVORA_PRINTED ? openSync(env.KIVORA_PRINTED, 'a') : 'pipe';
    const child = spawn(name === 'Rterm' ? 'R' : name, parameters.map(translate), {
      cwd: toHere(folder),
      env,
      stdio: ['pipe', printed, printed, 'pipe'],
    });
    const reply = (message: object) => socket.write(`${JSON.stringify(message)}\n`);
    child.stdio.forEach((output, stream) => {
      if (stream) output?.on('data', (data) => reply({ stream, data: data.toString('base64') }));
    });
    child.on('close', (code) => reply({ code }));
    return child;
  }

  const lines = createInterface({ input: socket });
  lines.on('line', (line) => {
    const message = JSON.parse(line);
    if (message.program) r = start(message);
    else if (message.text) r?.stdin?.write(message.text.replaceAll('Z:/', '/'));
    else if (message.ended) r?.stdin?.end();
    else r?.kill(message.signal);
  });
  socket.on('close', () => r?.kill());
  // A program that ends may leave its connection broken, of which the lines hear, too.
  for (const one of [socket, lines]) one.on('error', () => {});
}
