// npm test: the set-up, the checks and every test. The last line sums them up.
import { spawn } from 'node:child_process';
import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { prepare } from './prepare.js';
import { project, SetUpError } from './programs.js';

/**
 * Runs a program in view of the person and gives whether it succeeded.
 * @param {string} command
 * @returns {Promise<boolean>}
 */
function succeeds(command) {
  console.log(`\n> ${command}`);
  const child = spawn(command, {
    cwd: project,
    // As the program's own session has it.
    env: { ...process.env, R_LIBS: join(project, 'library'), LANG: 'C.UTF-8' },
    stdio: 'inherit',
    shell: true,
  });
  return new Promise((resolve) => child.on('close', (code) => resolve(code === 0)));
}

/** @param {string} file */
function read(file) {
  try {
    return JSON.parse(readFileSync(file, 'utf8'));
  } catch {
    return {};
  }
}

try {
  await prepare({ forTests: true });
} catch (error) {
  console.error(error instanceof SetUpError ? error.message : error);
  console.log('\n0 passed, 1 failed');
  process.exit(1);
}

const folder = mkdtempSync(join(tmpdir(), 'kivora-counts-'));
const [window, r] = [join(folder, 'vitest.json'), join(folder, 'testthat.json')];
const checked = await succeeds('npm run --silent check');
const windowPassed = await succeeds(
  `npx vitest run --reporter=default --reporter=json --outputFile.json="${window}"`,
);
const rPassed = await succeeds(`Rscript setup/test.R "${r}"`);

const { numPassedTests = 0, numFailedTests = 0 } = read(window);
const { passed = 0, failed = 0 } = read(r);
rmSync(folder, { recursive: true });

/**
 * A run that fails without a failed test has failed before its tests, or beside them.
 * @param {boolean} succeeded @param {number} counted
 */
const failures = (succeeded, counted) => (succeeded ? counted : Math.max(counted, 1));
const allFailed = failures(checked, 0) + failures(windowPassed, numFailedTests) + failures(rPassed, failed);
console.log(`\n${numPassedTests + passed} passed, ${allFailed} failed`);
process.exitCode = allFailed ? 1 : 0;
