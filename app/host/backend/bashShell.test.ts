import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, expect, test } from 'vitest';
import { BashShell, type BashShellError, type ShellOptions } from './bashShell';
import { NewlineTransformer } from './newlineTransformer';

const folder = mkdtempSync(join(tmpdir(), 'kivora-shell-'));
afterAll(() => rmSync(folder, { recursive: true }));

test.each([
  ['\n', ['a\nb', 'c\n'], ['a', 'bc']],
  ['\n', ['a\n\nb\nlast'], ['a', 'b', 'last']],
  ['\r\n', ['a\nb\r', '\nc\r\n'], ['a\nb', 'c']],
])('with the terminator %j, %j gives the lines %j', (terminator, pieces, lines) => {
  const transformer = new NewlineTransformer(terminator);
  expect([
    ...pieces.flatMap((piece) => transformer.take(Buffer.from(piece))),
    ...transformer.finish(),
  ]).toEqual(lines);
});

test('a character whose bytes come in two pieces stays whole', () => {
  const bytes = Buffer.from('größe\n');
  const transformer = new NewlineTransformer('\n');
  expect([...transformer.take(bytes.subarray(0, 3)), ...transformer.take(bytes.subarray(3))]).toEqual([
    'größe',
  ]);
});

/** Windows has no shell for these scripts. */
const testShell = test.skipIf(process.platform === 'win32');

/** Runs a shell script to its end and tells everything that was heard of it. */
function hear(script: string, talk: (shell: BashShell) => void = () => {}, options?: Partial<ShellOptions>) {
  const file = join(folder, 'script.sh');
  writeFileSync(file, script);
  const shell = new BashShell(file, { env: { PATH: process.env.PATH ?? '' }, ...options }, 'sh');
  const heard = { message: [] as string[], stderr: [] as string[], closed: 0, reason: '' };
  shell.on('message', (line) => heard.message.push(line));
  shell.on('stderr', (line) => heard.stderr.push(line));
  shell.on('pythonError', (error) => {
    heard.reason = error.message;
  });
  shell.on('close', () => {
    heard.closed++;
  });
  talk(shell);
  return new Promise<typeof heard & { error?: BashShellError; code?: number | null; signal?: string | null }>(
    (resolve) => shell.end((error, code, signal) => resolve({ ...heard, error, code, signal })),
  );
}

testShell('texts go in and come back line by line, and the child sees only its own environment', async () => {
  const heard = await hear(
    'while read -r line; do echo "$line!"; done; echo "$HOME"; printf "$GIVEN"',
    (shell) => shell.send('quit').send('größe'),
  );
  expect(heard).toMatchObject({ message: ['quit!', 'größe!'], closed: 1, code: 0, signal: null });
  expect(heard.error).toBeUndefined();
});

testShell.each([
  ['exit 3', { code: 3, reason: 'process exited with code 3' }],
  ['echo one >&2; echo two >&2; exit 1', { code: 1, reason: 'one\ntwo', stderr: ['one', 'two'] }],
  [
    'printf "Traceback (most recent call last):\\n  here\\nValueError: no" >&2; exit 1',
    { reason: 'ValueError: no' },
  ],
  ['kill -9 $$', { code: null, signal: 'SIGKILL', reason: '' }],
])('a child that ends with "%s" is told apart', async (script, outcome) => {
  expect(await hear(script)).toMatchObject({ ...outcome, closed: 1 });
});

testShell('a child has ended although a program that it started still holds its streams', async () => {
  const started = Date.now();
  expect(await hear('sleep 20 & echo done')).toMatchObject({ message: ['done'], closed: 1 });
  expect(Date.now() - started).toBeLessThan(10_000);
});

test('a program that is not there is an error, not an ending', async () => {
  const shell = new BashShell('script', { env: {} }, join(folder, 'nothing'));
  const error = await new Promise<Error>((resolve) => shell.on('error', resolve));
  expect(error.message).toContain('ENOENT');
  expect(shell.started).toBe(false);
  expect(() => new BashShell('  ', { env: {} })).toThrow('scriptPath cannot be empty!');
});
