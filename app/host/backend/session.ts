import type { RunRequest } from '../../shared/backend';
import type { BashShell, BashShellError } from './bashShell';

/** What the backend says: one JSON object a line. */
export interface BackendMessage {
  type?: string;
  [field: string]: unknown;
}

/** A message box that the backend asks for. */
export interface Complaint {
  message: string;
  error: string;
}

export interface SessionListener {
  message(message: BackendMessage): void;
  /** A line of standard error. */
  stderr(line: string): void;
  log(message: string, event: string): void;
  /** A run request that no answer will come for any more. */
  abandoned(request: RunRequest): void;
  /** The session ended without being asked to. Before its first start was finished, that ends the program. */
  ended(how: { reason: string; neverReady: boolean; restarted: boolean }): void;
}

interface Run {
  request: RunRequest;
  complaints: Complaint[];
  /** Ends the host's own run; the window's runs have none, and their complaints go to the person. */
  finish?: (complaints: Complaint[]) => void;
}

/** How long a session that was told to quit may go on writing. */
const farewell = 3_000;
/** More unasked endings than this within a minute, and no new session is started. */
const endingsAMinute = 3;

/** The link to the backend program: requests leave in the order they are made, and are answered in that order. */
export class BackendSession {
  /** R is up and takes requests as they come; till then they wait in its input. */
  ready = false;
  #wasReady = false;
  #runner?: BashShell;
  #runs: Run[] = [];
  #endings: number[] = [];

  /** To be set at once: R says nothing before the present code has run to its end. */
  listener!: SessionListener;

  constructor(private readonly startR: () => BashShell) {
    this.#start();
  }

  /** False after R has ended too often to be started again unasked. */
  get running() {
    return !!this.#runner;
  }

  /** Writes a request line. */
  write(word: string, record: object) {
    const json = JSON.stringify(record);
    const narrow = this.#runner?.encoding !== 'utf8';
    this.#runner?.send(`${word} ${narrow ? escapeBeyondAscii(json) : json}`);
  }

  run(word: 'r' | 'py', request: RunRequest) {
    this.#begin(word, { request, complaints: [] });
  }

  /** Runs R text for the host itself; gives what R complained about meanwhile. */
  runForHost(request: RunRequest): Promise<Complaint[]> {
    return new Promise((finish) => this.#begin('r', { request, complaints: [], finish }));
  }

  restart() {
    void this.stop();
    this.#start();
  }

  /** Asks the session to quit, and gives it a while to finish writing. */
  async stop() {
    const runner = this.#runner;
    this.#leave();
    if (!runner || runner.terminated) return;
    await new Promise<void>((ended) => {
      const kill = setTimeout(() => runner.kill('SIGKILL'), farewell);
      runner.send('quit').end((error, code, signal) => {
        clearTimeout(kill);
        if (!error) this.listener.log(`exit code: ${code}, signal: ${signal}`, 'terminate');
        ended();
      });
    });
  }

  #start() {
    const runner = this.startR();
    let reason = '';
    runner.on('message', (line) => this.#receive(line));
    runner.on('stderr', (line) => this.listener.stderr(line));
    runner.on('pythonError', (error: BashShellError) => {
      reason = error.message;
    });
    runner.on('error', (error) => {
      this.listener.log(`This is crash: ${error}`, 'crash');
      if (!runner.started) this.#ended(error.message);
    });
    runner.on('close', () => {
      const { signalCode } = runner.childProcess;
      this.#ended(reason || (signalCode ? `The system ended R with ${signalCode}.` : 'R was told to quit.'));
    });
    this.#runner = runner;
  }

  #begin(word: 'r' | 'py', run: Run) {
    this.#runs.push(run);
    if (this.#runner) this.write(word, run.request);
    else this.#abandonRuns();
  }

  #receive(line: string) {
    const message = readMessage(line);
    if (!message) {
      this.listener.log(`Parsing error:${line}`, 'onmessage');
      return;
    }
    if (message.type === 'init_done') {
      this.ready = true;
      this.#wasReady = true;
    }
    const current = this.#runs[0];
    if (message.type === 'error_dialog' && current?.finish) {
      current.complaints.push(message as unknown as Complaint);
      return;
    }
    if (message.type === 'processing_done') {
      this.#runs.shift();
      current?.finish?.(current.complaints);
    }
    this.listener.message(message);
  }

  #ended(reason: string) {
    const now = Date.now();
    this.#endings = [...this.#endings.filter((time) => now - time < 60_000), now];
    const restarted = this.ready && this.#endings.length <= endingsAMinute;
    this.#leave();
    if (restarted) this.#start();
    this.listener.ended({ reason, restarted, neverReady: !this.#wasReady });
  }

  /** Turns away from the present runner, which may still have things to say. */
  #leave() {
    this.#runner?.removeAllListeners();
    // Writing to a program that has ended raises an error, which nobody needs to hear of now.
    this.#runner?.on('error', () => {});
    this.#runner = undefined;
    this.ready = false;
    this.#abandonRuns();
  }

  #abandonRuns() {
    for (const { request, complaints, finish } of this.#runs.splice(0)) {
      finish?.([...complaints, { message: 'R has ended', error: 'R ended before it had finished this.' }]);
      this.listener.abandoned(request);
    }
  }
}

function readMessage(line: string): BackendMessage | undefined {
  try {
    const message = JSON.parse(line);
    return message instanceof Object ? message : undefined;
  } catch {
    return undefined;
  }
}

/** The same JSON in characters that every encoding has. */
function escapeBeyondAscii(json: string) {
  return json.replace(
    /[\u0080-\uffff]/g,
    (character) => `\\u${character.charCodeAt(0).toString(16).padStart(4, '0')}`,
  );
}
