import { randomBytes } from 'node:crypto';
import { WebSocket } from 'ws';
import { BashShell, type ShellOptions } from './bashShell';

/** A child program that listens on a socket of this machine. Only its standard error is a stream. */
export class SocketShell extends BashShell {
  #socket?: WebSocket;
  /** What was sent before the connection stood. */
  #waiting: string[] = [];

  constructor(scriptPath: string, { env, ...options }: ShellOptions, pythonPath?: string, port = 8765) {
    const token = randomBytes(32).toString('base64url');
    super(
      scriptPath,
      { ...options, env: { ...env, KIVORA_TOKEN: token, KIVORA_PORT: `${port}` } },
      pythonPath,
    );
    this.#connect(token, port);
  }

  #connect(token: string, port: number) {
    const socket = new WebSocket(`ws://127.0.0.1:${port}`);
    socket.on('open', () => {
      this.#socket = socket;
      for (const text of [`init ${token}`, ...this.#waiting.splice(0)]) socket.send(text);
    });
    socket.on('message', (line) => this.emit('message', `${line}`));
    // The child takes a moment until it listens; "close" follows.
    socket.on('error', () => {});
    socket.on('close', () => {
      this.#socket = undefined;
      if (!this.terminated) setTimeout(() => this.#connect(token, port), 1000);
    });
  }

  override send(text: string): this {
    if (this.#socket) this.#socket.send(text);
    else this.#waiting.push(text);
    return this;
  }
}
