// npm start: the set-up, the build, the program.
import { pathToFileURL } from 'node:url';
import { hasDisplay } from '../app/shell/host/display.js';
import { currentBuild } from './builds.js';
import { prepare } from './prepare.js';
import { SetUpError } from './programs.js';

let program = '';
try {
  await prepare({ forWindow: hasDisplay() });
  program = currentBuild();
} catch (error) {
  if (!(error instanceof SetUpError)) throw error;
  console.error(error.message);
  process.exit(1);
}
try {
  await import(pathToFileURL(program).href);
} catch (error) {
  console.error(`Kivora Statistics can't go on: ${error instanceof Error ? error.message : error}`);
  process.exit(1);
}
