import { createHash, randomUUID } from 'node:crypto';
import {
  existsSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  renameSync,
  rmSync,
  statSync,
  writeFileSync,
} from 'node:fs';
import { basename, join } from 'node:path';
import { findProgram } from '../app/shell/host/findProgram.js';
import { project, run, SetUpError } from './programs.js';

const library = join(project, 'library');
const sources = join(project, 'Kivora');
/** Where each package that the companion package names was found the last time; false for one given up. */
const foundFile = join(library, 'found.json');

/** @returns {Record<string, string | false>} */
const readFound = () => (existsSync(foundFile) ? JSON.parse(readFileSync(foundFile, 'utf8')) : {});

/** @param {Record<string, string | false>} found */
function writeFound(found) {
  mkdirSync(library, { recursive: true });
  writeFileSync(foundFile, JSON.stringify(found));
}

/**
 * The packages that the companion package names, without those that come with every R.
 * @param {RegExp} kinds
 */
function namedPackages(kinds) {
  const fields = readFileSync(join(sources, 'DESCRIPTION'), 'utf8').split(/\n(?=\S)/);
  const lists = fields.filter((field) => kinds.test(field.slice(0, field.indexOf(':'))));
  const names = lists.flatMap((field) => field.slice(field.indexOf(':') + 1).split(','));
  const own = ['R', 'base', 'compiler', 'datasets', 'grDevices', 'graphics', 'grid', 'methods', 'parallel'];
  own.push('splines', 'stats', 'stats4', 'tcltk', 'tools', 'utils');
  return names.map((name) => name.replace(/\(.*/s, '').trim()).filter((name) => name && !own.includes(name));
}

/** The named packages that this machine's R does not find. */
export function missingPackages() {
  const names = namedPackages(/^(Depends|Imports|LinkingTo|Suggests)$/);
  const known = readFound();
  const unsettled = names.filter((name) => known[name] !== false && !existsSync(known[name] ?? ''));
  if (!unsettled.length || !findProgram('Rscript')) return unsettled;

  // Asking R takes longer than everything else here, so its answer is kept.
  const ask = 'writeLines(find.package(commandArgs(TRUE), quiet = TRUE))';
  const folders = run('ask R for its packages', ['Rscript', '--vanilla', '-e', ask, ...unsettled], {
    R_LIBS: library,
  });
  const found = folders.trim().split(/\r?\n/).filter(Boolean);
  writeFound({ ...known, ...Object.fromEntries(found.map((folder) => [basename(folder), folder])) });
  return unsettled.filter((name) => !found.some((folder) => basename(folder) === name));
}

/**
 * Does without packages that could not be installed, unless the companion package cannot.
 * @param {string[]} names
 */
export function giveUp(names) {
  const needed = namedPackages(/^(Depends|Imports|LinkingTo)$/).filter((name) => names.includes(name));
  if (needed.length) throw new SetUpError(`Install the R packages ${needed.join(', ')}. Then start again.`);
  console.log(`Going on without the R packages ${names.join(', ')}. What needs them will say so.`);
  writeFound({ ...readFound(), ...Object.fromEntries(names.map((name) => [name, false])) });
}

/**
 * Installs packages from CRAN into the program's own library.
 * @param {string[]} names
 */
export function installFromCran(names) {
  console.log(`Installing the R packages ${names.join(', ')} from CRAN. This can take some minutes.`);
  mkdirSync(library, { recursive: true });
  const install = `
    repos <- getOption("repos")
    if (identical(repos[["CRAN"]], "@CRAN@")) repos["CRAN"] <- getCRANmirrors(local.only = TRUE)$URL[1]
    install.packages(commandArgs(TRUE), Sys.getenv("R_LIBS"), repos, Ncpus = parallel::detectCores())`;
  run('install R packages', ['Rscript', '-e', install, ...names], { R_LIBS: library });
}

/** Installs the companion package, when its sources have changed since. */
export function installCompanion() {
  const hash = createHash('sha256');
  for (const name of readdirSync(sources, { recursive: true, encoding: 'utf8' }).sort()) {
    const path = join(sources, name);
    if (!name.startsWith('tests') && statSync(path).isFile()) hash.update(name).update(readFileSync(path));
  }
  const stamp = join(library, 'Kivora.stamp');
  const wanted = hash.digest('hex');
  const installed = join(library, 'Kivora');
  if (existsSync(installed) && existsSync(stamp) && readFileSync(stamp, 'utf8') === wanted) return;

  console.log('Installing the companion package Kivora.');
  // Beside the library and then moved there, so that a session that starts meanwhile finds a whole package.
  const fresh = join(library, `new-${randomUUID()}`);
  mkdirSync(fresh, { recursive: true });
  try {
    const how = [
      '--no-docs',
      '--no-test-load',
      '--no-staged-install',
      '--no-multiarch',
      `--library=${fresh}`,
    ];
    run('install the companion package', ['R', '--vanilla', 'CMD', 'INSTALL', ...how, sources], {
      R_LIBS: library,
    });
    if (existsSync(installed)) renameSync(installed, join(fresh, 'old'));
    renameSync(join(fresh, 'Kivora'), installed);
    writeFileSync(stamp, wanted);
  } finally {
    rmSync(fresh, { recursive: true, force: true });
  }
}
