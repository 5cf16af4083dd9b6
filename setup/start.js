// npm start: the set-up, the build, the program.
import { fork } from 'node:child_process';
import { argv, env, exit, platform } from 'node:process';
import { pathToFileURL } from 'node:url';
import { hasDisplay } from '../app/shell/host/display.js';
import { currentBuild } from './builds.js';
import { prepare } from './prepare.js';
import { SetUpError } from './programs.js';

let program = env.KIVORA_PROGRAM;
try {
  if (!program) {
    await prepare({ forWindow: hasDisplay() });
    program = currentBuild();
    if (platform === 'win32') await openApart(program);
  }
} catch (error) {
  if (!(error instanceof SetUpError)) throw error;
  console.error(error.message);
  exit(1);
}
try {
  await import(pathToFileURL(program).href);
} catch (error) {
  console.error(`Kivora Statistics can't go on: ${error instanceof Error ? error.message : error}`);
  exit(1);
}
if (process.connected) process.send?.('open');

/**
 * On Windows, a terminal that is closed ends all that was started in it. So the program begins anew apart from it, and
 * this goes on only until that is open.
 * @param {string} program
 * @returns {Promise<never>}
 */
function openApart(program) {
  const apart = fork(argv[1] ?? '', argv.slice(2), {
    detached: true,
    silent: true,
    env: { ...env, KIVORA_PROGRAM: program },
  });
  apart.stdout?.pipe(process.stdout);
  apart.stderr?.pipe(process.stderr);
  apart.on('exit', (code) => exit(code ?? 1));
  apart.on('message', () => exit());
  return new Promise(() => {});
}
