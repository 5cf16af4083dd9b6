import type { FileContent } from '../shared/desktop';
import { showErrorBox } from '../shell/page/boxes';
import { showNotice } from './frame/notices';
import { send } from './host';

/** Writes a file and tells the person, also when that fails. Gives whether it was written. */
export async function saveFile(path: string, content: () => Promise<FileContent>): Promise<boolean> {
  try {
    await send('writeFile', { path, content: await content() });
    showNotice(`Saved ${path}`);
    return true;
  } catch (error) {
    // No text is longer than the browser allows.
    const tooLong =
      error instanceof RangeError && 'It is too much for one file. Leave out some large charts.';
    await showErrorBox("Can't save the file", tooLong || (error as Error).message);
    return false;
  }
}
