import { createReadStream } from 'node:fs';

const enough = 4096;

/** The whole lines at the beginning of a file; nothing when it can't be read, which R will explain. */
export async function firstLines(path: string): Promise<string> {
  const file = createReadStream(path, { end: enough - 1 });
  const text = decode(Buffer.concat(await file.toArray().catch(() => [])));
  return file.bytesRead < enough ? text : text.slice(0, text.lastIndexOf('\n') + 1);
}

/** As R will read it: what can't be UTF-8 is taken for the encoding of western Windows. */
function decode(bytes: Buffer): string {
  const mark = bytes.toString('hex', 0, 2);
  const encoding = { fffe: 'utf-16le', feff: 'utf-16be' }[mark] ?? 'utf-8';
  try {
    // The last character may be cut.
    return new TextDecoder(encoding, { fatal: true }).decode(bytes, { stream: true });
  } catch {
    return new TextDecoder('windows-1252').decode(bytes);
  }
}
