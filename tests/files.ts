import { join, win32 } from 'node:path';
import type { startWorkbench } from './workbench';

type Bench = Pick<Awaited<ReturnType<typeof startWorkbench>>, 'page' | 'folder'>;

/** What a person does with files. Their names may be those in the test's own folder. */
export function filesOf({ page, folder }: Bench) {
  /** Chooses a file or a folder in the picker. */
  async function pick(name: string) {
    await page.locator('#pickerName').fill(win32.isAbsolute(name) ? name : join(folder, name));
    await page.keyboard.press('Enter');
  }

  /** Opens a file, and agrees to whatever is asked about it. */
  async function open(name: string, ...agreements: string[]) {
    await page.locator('#chapters [data-tab=file]').click();
    await page.locator('#file ::-p-text(Open)').click();
    await pick(name);
    for (const button of agreements) await page.locator(`dialog[open] button::-p-text(${button})`).click();
  }

  return { pick, open };
}
