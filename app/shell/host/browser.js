// Plain JavaScript, because the set-up looks for a browser before anything can translate TypeScript.
import { accessSync, constants, statSync } from 'node:fs';
import { delimiter, join } from 'node:path';
import { env, platform } from 'node:process';

const names =
  platform === 'win32'
    ? ['chrome.exe', 'msedge.exe', 'chromium.exe', 'brave.exe']
    : [
        'chromium',
        'google-chrome',
        'google-chrome-stable',
        'chromium-browser',
        'microsoft-edge',
        'brave-browser',
      ];

/** Where browsers are when they are not on the path. */
function usualPlaces() {
  if (platform === 'darwin')
    return ['Google Chrome', 'Chromium', 'Microsoft Edge', 'Brave Browser'].map(
      (name) => `/Applications/${name}.app/Contents/MacOS/${name}`,
    );
  if (platform === 'win32')
    return [env.PROGRAMFILES, env['PROGRAMFILES(X86)'], env.LOCALAPPDATA].flatMap((root = '') => [
      join(root, 'Google\\Chrome\\Application\\chrome.exe'),
      join(root, 'Microsoft\\Edge\\Application\\msedge.exe'),
    ]);
  return ['/snap/bin/chromium'];
}

/** @param {string} path */
function runs(path) {
  try {
    accessSync(path, constants.X_OK);
    return statSync(path).isFile();
  } catch {
    return false;
  }
}

/** The Chromium-family browser that draws the windows: the one named by KIVORA_BROWSER, else the first found. */
export function findBrowser() {
  const wanted = env.KIVORA_BROWSER;
  const onPath = (env.PATH ?? '')
    .split(delimiter)
    .flatMap((folder) => names.map((name) => join(folder, name)));
  const found = (wanted ? [wanted] : [...onPath, ...usualPlaces()]).find(runs);
  if (found) return found;
  throw new Error(
    wanted
      ? `KIVORA_BROWSER names "${wanted}", which is not a program that runs here.`
      : 'No browser was found to draw the window. Install Chromium, Chrome or Edge, or set KIVORA_BROWSER to the path of one.',
  );
}
