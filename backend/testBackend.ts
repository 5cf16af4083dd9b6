import { type ChildProcess, spawn } from 'node:child_process';
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect } from 'vitest';

type Message = Record<string, unknown>;

/** A running backend: what was asked of it, and what it said. */
export class Backend {
  readonly said: Message[] = [];
  readonly ended: Promise<number | string | null>;
  stderr = '';
  readonly #program: ChildProcess;
  #wake = () => {};

  constructor(plots: string, command = ['backend/start.sh']) {
    const { PATH, HOME, TZ, R_LIBS = join(process.cwd(), 'library') } = process.env;
    this.#program = spawn('sh', command, {
      env: { PATH, HOME, TZ, R_LIBS, LANG: 'C.UTF-8', KIVORA_PLOTS: plots },
    });
    let rest = '';
    this.#program.stdout?.setEncoding('utf8').on('data', (text: string) => {
      const lines = (rest + text).split('\n');
      rest = lines.pop() ?? '';
      this.said.push(...lines.map((line) => JSON.parse(line)));
      this.#wake();
    });
    this.#program.stderr?.on('data', (text) => {
      this.stderr += text;
    });
    this.ended = new Promise((resolve) =>
      this.#program.on('close', (code, signal) => {
        resolve(signal ?? code);
        this.#wake();
      }),
    );
  }

  ask(word: string, record?: object) {
    this.#program.stdin?.write(`${word}${record ? ` ${JSON.stringify(record)}` : ''}\n`);
  }

  interrupt() {
    this.#program.kill('SIGINT');
  }

  /** Ends the requests; the backend then ends by itself. */
  close() {
    this.#program.stdin?.end();
    return this.ended;
  }

  /** Everything said up to the next message of that type. */
  async until(type: string): Promise<Message[]> {
    for (;;) {
      const at = this.said.findIndex((message) => message.type === type);
      if (at >= 0) return this.said.splice(0, at + 1);
      await new Promise<void>((resolve) => {
        this.#wake = resolve;
      });
    }
  }

  /** Runs text as the window's editors do; gives the items as "type: message". */
  async run(cmd: string, fields: object = {}, word = 'r'): Promise<string[]> {
    const doubled = cmd.replaceAll('\\', '\\\\');
    this.ask(word, {
      cmd: doubled,
      eval: true,
      parent_id: 'group',
      output_id: 'area',
      imagesType: 'svg',
      ...fields,
    });
    const messages = await this.until('processing_done');
    expect(messages.pop()).toMatchObject({ type: 'processing_done', cmd: doubled, output_id: 'area' });
    return messages.map(shorten);
  }
}

export function shorten({ type, message, position, cmd, error }: Message) {
  return type === 'svg' ? 'svg' : `${type}: ${message ?? position ?? cmd}${error ? ` / ${error}` : ''}`;
}

/** The backend that the tests of a file share, from the first one on, and the folder of its pictures. */
export let backend: Backend;
export let plots: string;

export function startBackend() {
  beforeAll(async () => {
    plots = await mkdtemp(join(tmpdir(), 'plots-'));
    backend = new Backend(plots);
    await backend.until('init_done');
  });
  afterAll(async () => {
    expect(await backend.close()).toBe(0);
    expect(backend.stderr).toBe('');
    await rm(plots, { recursive: true });
  });
}
