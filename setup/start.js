// npm start: the set-up, the build, the program.
import { fork } from 'node:child_process';
import { argv, env, exit, platform } from 'node:process';
import { pathToFileURL } from 'node:url';
import { hasDisplay } from '../app/shell/host/display.js';
import { currentBuild } from './builds.js';
import { prepare } from './prepare.js';
import { SetUpError } from './programs.js';

let program = env.KIVORA_PROGRAM;
const apart = platform !== 'win32' || !!program;
try {
  if (!program) {
    await prepare({ forWindow: hasDisplay() });
    program = currentBuild();
  }
} catch (error) {
  if (!(error instanceof SetUpError)) throw error;
  console.error(error.message);
  exit(1);
}
if (apart) await open(program);
else beginApart(program);

/** @param {string} program */
async function open(program) {
  try {
    await import(pathToFileURL(program).href);
  } catch (error) {
    console.error(`Kivora Statistics can't go on: ${error instanceof Error ? error.message : error}`);
    exit(1);
  }
  if (process.connected) process.send?.('open');
}

/**
 * On Windows, a terminal that is closed ends all that was started in it. So this begins anew apart from it, and stays in
 * the terminal only until the program is open.
 * @param {string} program
 */
function beginApart(program) {
  const variables = { ...env, KIVORA_PROGRAM: program };
  const next = fork(argv[1] ?? '', argv.slice(2), { detached: true, silent: true, env: variables });
  next.stdout?.pipe(process.stdout);
  next.stderr?.pipe(process.stderr);
  // The address of its window may still be on its way.
  next.on('message', () => setTimeout(exit, 500));
  next.on('close', (code) => {
    process.exitCode = code ?? 1;
  });
}
