// Drives the program on Node for Windows; setup/windows prepares all, and starts this.
import assert from 'node:assert/strict';
import { readFile, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { press, run, settled, type, unfoldEditor } from '../editors';
import { filesOf } from '../files';
import { gridOf } from '../grid';
import { startWorkbench } from '../workbench';
import { runRealR } from './realR';

const [root = '', project = ''] = process.argv.slice(3);
await runRealR(root);
// Node for Windows can't write into this system's pipes.
const start = `cd '${project}'
  : >../said
  wine node.exe setup/start.js --serve >>../said 2>&1 &
  exec tail --pid=$! --lines=+1 --follow ../said`;
const bench = await startWorkbench({ command: ['bash', '-c', start] });
const { page, folder, address } = bench;

const path = join(folder, 'people.csv');
await writeFile(path, 'name,mass\nJo,60.5\nBob,\n');
const grid = gridOf(page);
const output = (text: string) => page.locator(`#outputTabs ::-p-text(${text})`).wait();
const isGone = () =>
  fetch(address).then(
    () => false,
    () => true,
  );

const steps = {
  async 'open a file'() {
    await unfoldEditor(page);
    await filesOf(bench).open(`Z:${path}`, 'OK');
    await grid.shows('people-data', 1, 1, 'Bob');
  },
  async 'close the terminal'() {
    bench.hangUp();
    await bench.ended;
  },
  async 'run code, and stop it'() {
    await type(page, '#console', 'cat("begun"); repeat {}');
    await press(page, 'a');
    await press(page, 'Enter');
    await output('begun');
    await page.locator('#restartR').click();
    await page.locator('dialog.box button[value="Stop the Code"]').click();
    await output('Stopped');
    await settled(page);
    await run(page, '#console', 'cat("still", nrow(people))');
    await output('still 2');
  },
  async save() {
    await grid.type('people-data', 1, 2, '72');
    await page.locator('#mainnav ::-p-text(Save)').click();
    await page.locator('#notices ::-p-text(Saved)').wait();
    assert.equal(await readFile(path, 'utf8'), 'name,mass\nJo,60.5\nBob,72\n');
  },
  async close() {
    await page.close({ runBeforeUnload: true });
    for (let seconds = 0; !(await isGone()); seconds++) {
      assert(seconds < 60, 'The program goes on without its page.');
      await new Promise((resolve) => setTimeout(resolve, 1000));
    }
  },
};
try {
  for (const [name, step] of Object.entries(steps)) {
    console.log(name);
    await step();
  }
  console.log('All of this works.');
} catch (error) {
  console.error(error);
  await page.screenshot({ path: join(root, 'failed.png') });
  console.error(`The window then: ${root}/failed.png`);
  process.exitCode = 1;
} finally {
  await bench.stop();
  // R may still be running for a program that is left.
  process.exit();
}
