import { homedir } from 'node:os';
import { join } from 'node:path';
import { env, platform } from 'node:process';
import { findProgram, isProgram } from './findProgram.js';

const names = [
  ...['chromium', 'google-chrome', 'google-chrome-stable', 'chromium-browser', 'chrome'],
  ...['microsoft-edge', 'msedge', 'brave-browser', 'brave'],
];

/** Where browsers are when they are not on the path. */
function usualPlaces() {
  if (platform === 'darwin')
    return ['Google Chrome', 'Chromium', 'Microsoft Edge', 'Brave Browser'].flatMap((name) =>
      ['/', homedir()].map((place) => join(place, `Applications/${name}.app/Contents/MacOS/${name}`)),
    );
  if (platform === 'win32')
    return [env.PROGRAMFILES, env['PROGRAMFILES(X86)'], env.LOCALAPPDATA].flatMap((root = '') =>
      [
        'Google\\Chrome\\Application\\chrome',
        'Microsoft\\Edge\\Application\\msedge',
        'Chromium\\Application\\chrome',
      ].map((name) => join(root, `${name}.exe`)),
    );
  return ['/snap/bin/chromium'];
}

/** The Chromium-family browser that draws the windows: the one named by KIVORA_BROWSER, else the first found. */
export function findBrowser() {
  const wanted = env.KIVORA_BROWSER;
  if (wanted && isProgram(wanted)) return wanted;
  if (wanted) throw new Error(`KIVORA_BROWSER names "${wanted}", which is not a program that runs here.`);
  const found = names.map(findProgram).find(Boolean) ?? usualPlaces().find(isProgram);
  if (found) return found;
  throw new Error(
    'No browser was found to draw the window. Install Chromium, Chrome or Edge, or set KIVORA_BROWSER to the path of one.',
  );
}
