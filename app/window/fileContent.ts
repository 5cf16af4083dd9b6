import type { FileContent } from '../shared/desktop';

/** A blob's content as an address that holds it. */
export async function toDataAddress(blob: Blob): Promise<string> {
  const reader = new FileReader();
  const read = new Promise((done) => reader.addEventListener('load', done));
  reader.readAsDataURL(blob);
  await read;
  return `${reader.result}`;
}

/** Bytes as a file's content. */
export const binary = async (blob: Blob): Promise<FileContent> => ({
  base64: (await toDataAddress(blob)).replace(/^.*?,/, ''),
});

/** A file's text. What is no UTF-8 was most likely written by an older Windows. */
export function readText(bytes: Uint8Array): string {
  try {
    return new TextDecoder('utf-8', { fatal: true }).decode(bytes);
  } catch {
    return new TextDecoder('windows-1252').decode(bytes);
  }
}

/** The bytes of a file. */
export const bytesOf = (content: FileContent): Uint8Array<ArrayBuffer> =>
  'text' in content
    ? new TextEncoder().encode(content.text)
    : Uint8Array.from(atob(content.base64), (character) => character.charCodeAt(0));
