import { writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import type { KeyInput, Page } from 'puppeteer-core';

/** Waits until the window can be used, and unfolds the R editor. */
export async function unfoldEditor(page: Page) {
  await page.locator('#datasetNav .tab').wait();
  await page.waitForFunction("!document.querySelector('#splash, #busy.shown')");
  if (await page.$('.editor-folded')) await page.locator('#minimizeConsole').click();
}

/** Presses a key together with Ctrl; `command` names what the browser does with it. */
export async function press({ keyboard }: Page, key: KeyInput, command?: string) {
  await keyboard.down('Control');
  await keyboard.press(key, { commands: command ? [command] : [] });
  await keyboard.up('Control');
}

/** Types over what an editor of the window holds. */
export async function type(page: Page, editor: string, text: string) {
  await page.locator(`${editor} .cm-content`).click();
  await press(page, 'a');
  await page.keyboard.sendCharacter(text);
}

/** Runs a text in an editor of the window, as a whole. */
export async function run(page: Page, editor: string, text: string) {
  await type(page, editor, text);
  await press(page, 'a');
  await press(page, 'Enter');
  await settled(page);
}

/** Has R wait before it runs code, until the result is called. */
export async function keepBusy({ page, folder }: { page: Page; folder: string }, code: string) {
  const goOn = join(folder, String(Date.now()));
  await type(page, '#console', `while (!file.exists("${goOn}")) Sys.sleep(0.05); ${code}`);
  await press(page, 'a');
  await press(page, 'Enter');
  return () => writeFile(goOn, '');
}

/** Waits until no result is due any more. */
export const settled = (page: Page) => page.waitForFunction("!document.querySelector('.busy-spinner')");

/** Runs a line in the R editor; gives the milliseconds until `shown`, an expression in the page, is true. */
export async function timeRun(page: Page, code: string, shown: string): Promise<number> {
  await type(page, '#console', code);
  return page.evaluate(`(async () => {
    const began = performance.now();
    document.getElementById('executeConsole').click();
    while (!(${shown})) await new Promise(requestAnimationFrame);
    return performance.now() - began;
  })()`) as Promise<number>;
}
