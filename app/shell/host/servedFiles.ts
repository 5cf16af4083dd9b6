import { createReadStream } from 'node:fs';
import { stat } from 'node:fs/promises';
import type { ServerResponse } from 'node:http';
import { basename, extname, join, normalize } from 'node:path';
import { pipeline } from 'node:stream';

const types: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.woff2': 'font/woff2',
  '.woff': 'font/woff',
};

/** The files that the window's server gives out: whole folders, and single files of others. */
export class ServedFiles {
  readonly #folders: Map<string, string>;
  readonly #files = new Map<string, string>();

  constructor(pages: string) {
    this.#folders = new Map([['/', pages]]);
  }

  /** Adds a folder below `prefix`, which begins and ends with a slash. */
  addFolder(prefix: string, folder: string) {
    this.#folders.set(prefix, folder);
    return prefix;
  }

  /** Adds one file; gives its path, which is a new one each time. */
  addFile(file: string) {
    const [folder, name] = [`/files/${this.#files.size + 1}/`, basename(file)];
    this.#files.set(folder + name, file);
    return folder + encodeURIComponent(name);
  }

  async send(path: string, response: ServerResponse) {
    const file = this.#find(path);
    const found = await stat(file).catch(() => undefined);
    if (!found?.isFile()) {
      response.writeHead(404).end('Not here.');
      return;
    }
    const type = types[extname(file)] ?? 'application/octet-stream';
    response.writeHead(200, { 'Content-Type': type, 'Content-Length': found.size });
    // A file that can't be read after all breaks off this answer, not the program.
    pipeline(createReadStream(file), response, () => {});
  }

  #find(path: string): string {
    const prefix = [...this.#folders.keys()].filter((known) => path.startsWith(known)).pop() ?? '/';
    const folder = this.#folders.get(prefix) as string;
    return this.#files.get(path) ?? join(folder, normalize(`/${path.slice(prefix.length) || 'index.html'}`));
  }
}
