import { createReadStream } from 'node:fs';

const enough = 4096;

/** The whole lines at the beginning of a file; nothing when it can't be read, which R will explain. */
export async function firstLines(path: string): Promise<string> {
  const file = createReadStream(path, { encoding: 'utf8', end: enough - 1 });
  const text = (await file.toArray().catch(() => [])).join('');
  return file.bytesRead < enough ? text : text.slice(0, text.lastIndexOf('\n') + 1);
}
