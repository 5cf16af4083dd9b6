import { randomBytes, timingSafeEqual } from 'node:crypto';
import type { IncomingMessage } from 'node:http';

/** What lets a browser in; shown to nobody but the person, and kept out of every log. */
export interface Cookie {
  name: string;
  value: string;
  path: string;
}

/** Tells who may come in through a port of this machine: whoever holds the key of this run. */
export class Door {
  readonly #key = randomBytes(32).toString('base64url');
  /** A browser shows its cookies to every port of a machine, also to those of other people: but only below this path. */
  readonly root = `/${randomBytes(16).toString('base64url')}`;
  readonly origin: string;
  readonly cookie: Cookie;

  constructor(port: number) {
    this.origin = `http://127.0.0.1:${port}`;
    this.cookie = { name: `kivora-${port}`, value: this.#key, path: this.root };
  }

  /** The address that lets its reader in. */
  address = (page: string) => `${this.origin}${this.root}${page}?key=${this.#key}`;

  /** What is asked for, and with which parameters; no path for what lies elsewhere. */
  read({ url = '/' }: IncomingMessage) {
    const { origin, root } = this;
    const { pathname, searchParams } = new URL(URL.canParse(url, origin) ? url : '/', origin);
    const path = pathname.startsWith(`${root}/`) ? pathname.slice(root.length) : '';
    return { path, searchParams };
  }

  /** Whether the address itself holds the key, as the printed one does. */
  bringsKey(request: IncomingMessage) {
    return isLocal(request) && this.#isKey(this.read(request).searchParams.get('key'));
  }

  /** Whether the browser has been let in before. */
  isTrusted(request: IncomingMessage) {
    const start = `${this.cookie.name}=`;
    const shown = request.headers.cookie?.split('; ').find((pair) => pair.startsWith(start));
    return isLocal(request) && this.#isKey(shown?.slice(start.length));
  }

  /** The same for a page's own connection, which pages of others could open as well. */
  isOwnPage(request: IncomingMessage) {
    return this.isTrusted(request) && request.headers.origin === `http://${request.headers.host}`;
  }

  #isKey(given: string | null | undefined) {
    const key = this.#key;
    return !!given && given.length === key.length && timingSafeEqual(Buffer.from(given), Buffer.from(key));
  }
}

/** Other names that lead here may belong to a page of someone else. The port may be that of a tunnel. */
const isLocal = ({ headers: { host = '' } }: IncomingMessage) =>
  /^(127\.0\.0\.1|localhost)(:\d+)?$/.test(host);
