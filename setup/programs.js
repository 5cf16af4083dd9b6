import { spawnSync } from 'node:child_process';
import { dirname } from 'node:path';
import { env, getuid, platform } from 'node:process';
import { fileURLToPath } from 'node:url';
import { findProgram } from '../app/shell/host/findProgram.js';

export const project = dirname(dirname(fileURLToPath(import.meta.url)));

/** A sentence for the person; no trace of calls goes with it. */
export class SetUpError extends Error {}

/**
 * Runs a program to its end and gives what it printed. What it says on the way shows only when it fails.
 * @param {string} purpose Ends the sentence "Can't …".
 * @param {string[]} command
 * @param {NodeJS.ProcessEnv} [variables]
 */
export function run(purpose, [program = '', ...rest], variables = {}) {
  const { status, stdout, stderr, error } = spawnSync(program, rest, {
    cwd: project,
    env: { ...env, ...variables },
    encoding: 'utf8',
    maxBuffer: 1 << 28,
    stdio: ['inherit', 'pipe', 'pipe'],
    // npm is a script there.
    shell: platform === 'win32' && program === 'npm',
  });
  if (status === 0) return stdout;
  const lastWords = `${stdout ?? ''}\n${stderr ?? error}`.trim().split('\n').slice(-25).join('\n');
  throw new SetUpError(`Can't ${purpose}:\n${lastWords}`);
}

/** How to run something as the superuser, who may ask for a password first; nothing where that is not possible. */
export function superuser() {
  if (getuid?.() === 0) return [];
  const allowed = findProgram('sudo') && spawnSync('sudo', ['--validate'], { stdio: 'inherit' }).status === 0;
  return allowed ? ['sudo'] : undefined;
}
