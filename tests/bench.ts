// npm run bench: how long the program takes, beside bare R doing the same.
import { execFileSync } from 'node:child_process';
import { join } from 'node:path';
import { benchDatasets, timeInBareR } from './benchDatasets';
import { timeRun, unfoldEditor } from './editors';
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
    library(Kivora)
    program <- new.env()
    sys.source("backend/R/session.R", program)
    program$take_printed <- function() NULL
    program$attach_packages()`;
  const began = performance.now();
  execFileSync('Rscript', ['--vanilla', '-e', attach], {
    env: { ...process.env, R_LIBS: join(process.cwd(), 'library') },
    stdio: 'ignore',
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

const { page, stop } = await startWorkbench();
await unfoldEditor(page);
const line = await median(() => {
  const text = `run ${Math.random()}`;
  return timeRun(
    page,
    `cat("${text.replace(' ', '", "')}")`,
    `document.body.textContent.includes('${text}')`,
  );
});
console.log(`Execute to the shown result: ${(line / 1000).toFixed(3)} s more than R (wanted: at most 0.1)`);

const points = 'plot(rnorm(1e5), rnorm(1e5))';
report(
  'Plot 100,000 points',
  await timeRun(page, points, "document.querySelector('.picture')?.naturalWidth"),
  timeInBareR(`{ svg(tempfile()); ${points}; dev.off() }`),
  'at most 2',
);
await stop();

await benchDatasets(report);
