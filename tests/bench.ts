// npm run bench: how long the program takes, beside bare R doing the same.
import { execFileSync } from 'node:child_process';
import { join } from 'node:path';
import { startWorkbench } from './workbench';

async function median(measure: () => number | Promise<number>): Promise<number> {
  const times: number[] = [];
  for (let run = 0; run < 5; run++) times.push(await measure());
  return times.sort((one, other) => one - other)[2] as number;
}

function report(what: string, time: number, bare: number, wanted: string) {
  const shown = `${(time / 1000).toFixed(2)} s, bare R ${(bare / 1000).toFixed(2)} s`;
  console.log(`${what}: ${(time / bare).toFixed(2)} times (${shown}; wanted: ${wanted})`);
}

/** Attaches what the program's own session attaches. */
function startBareR(): number {
  const attach = `
    session <- new.env()
    sys.source("backend/R/session.R", session)
    for (package in c("Kivora", session$attached)) suppressMessages(library(package, character.only = TRUE))`;
  const began = performance.now();
  execFileSync('Rscript', ['--vanilla', '-e', attach], {
    env: { ...process.env, R_LIBS: join(process.cwd(), 'library') },
  });
  return performance.now() - began;
}

async function startProgram(): Promise<number> {
  const { page, began, stop } = await startWorkbench();
  await page.waitForSelector('#datasetNav button');
  const time = performance.now() - began;
  await stop();
  return time;
}

report('Start to a usable window', await median(startProgram), await median(startBareR), 'at most 2');
