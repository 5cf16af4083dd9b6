// Plain JavaScript, because the set-up asks as well.
import { spawnSync } from 'node:child_process';
import { env } from 'node:process';

/**
 * The texts that Windows keeps under a key of its registry, by their names.
 * @param {string} key
 * @returns {Record<string, string | undefined>}
 */
export function readRegistry(key) {
  // Else names with letters that the console doesn't have would come without them.
  const question = `chcp 65001 >nul & reg query "${key}"`;
  const { stdout } = spawnSync(question, { shell: true, encoding: 'utf8', windowsHide: true });
  const lines = stdout.matchAll(/^ +(\S.*?) +REG_(?:EXPAND_)?SZ +(.*\S)/gm);
  const filled = (/** @type {string} */ text) => text.replace(/%(.+?)%/g, (all, name) => env[name] ?? all);
  return Object.fromEntries(Array.from(lines, ([, name, text = '']) => [name, filled(text)]));
}
