import { afterAll, beforeAll, expect, test } from 'vitest';
import { startWorkbench } from './workbench';

let bench: Awaited<ReturnType<typeof startWorkbench>>;
beforeAll(async () => {
  bench = await startWorkbench();
  await bench.page.locator('#datasetNav ::-p-text(Dataset1)').wait();
  await idle();
  await bench.page.locator('#minimizeConsole').click();
});
afterAll(() => bench?.stop());

/** Waits until the busy layer has gone and the window takes clicks. */
const idle = () =>
  bench.page.waitForFunction(
    "!document.querySelector('#busy')?.checkVisibility({ visibilityProperty: true })",
  );

/** Types a line over what the R editor holds, and runs it. */
async function run(line: string) {
  const { page } = bench;
  await page.locator('#console .cm-content').click();
  await page.keyboard.down('Control');
  await page.keyboard.press('a');
  await page.keyboard.up('Control');
  await page.keyboard.sendCharacter(line);
  await page.locator('#executeConsole').click();
}

/** Waits until the output shows a text of this pattern, and gives the whole output. */
async function output(pattern: RegExp) {
  const found = await bench.page.waitForFunction(
    (source) => {
      const text = document.querySelector('#outputTabs')?.textContent ?? '';
      return new RegExp(source).test(text) && text;
    },
    {},
    pattern.source,
  );
  return String(await found.jsonValue());
}

test('when R is killed, the window keeps its output, says so, and goes on with a new session', async () => {
  await run('cat("process", Sys.getpid(), "runs"); Sys.sleep(100)');
  const killed = /process (\d+) runs/.exec(await output(/process \d+ runs/))?.[1];
  process.kill(Number(killed), 'SIGKILL');

  const { page } = bench;
  await page.locator('::-p-text(The system ended R with SIGKILL.)').wait();
  await page.locator('::-p-text(OK)').click();
  await idle();
  await run('cat("again", 6 * 7)');
  const text = await output(/again 42/);
  expect(text).toContain(`process ${killed} runs`);
  expect(text).toContain('R ended before it had finished this.');
  await page.locator('#datasetNav ::-p-text(Dataset1)').wait();
});
