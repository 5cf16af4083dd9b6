import { accessSync, constants, statSync } from 'node:fs';
import { delimiter, join } from 'node:path';

const names =
  process.platform === 'win32'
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
  if (process.platform === 'darwin')
    return ['Google Chrome', 'Chromium', 'Microsoft Edge', 'Brave Browser'].map(
      (name) => `/Applications/${name}.app/Contents/MacOS/${name}`,
    );
  if (process.platform === 'win32')
    return [process.env.PROGRAMFILES, process.env['PROGRAMFILES(X86)'], process.env.LOCALAPPDATA].flatMap(
      (root) =>
        root
          ? ['Google\\Chrome\\Application\\chrome.exe', 'Microsoft\\Edge\\Application\\msedge.exe'].map(
              (path) => join(root, path),
            )
          : [],
    );
  return ['/snap/bin/chromium'];
}

function runs(path: string) {
  try {
    accessSync(path, constants.X_OK);
    return statSync(path).isFile();
  } catch {
    return false;
  }
}

/** The Chromium-family browser that draws the windows: the one named by KIVORA_BROWSER, else the first found. */
export function findBrowser(): string {
  const wanted = process.env.KIVORA_BROWSER;
  const onPath = (process.env.PATH ?? '')
    .split(delimiter)
    .flatMap((folder) => names.map((name) => join(folder, name)));
  const found = (wanted ? [wanted] : [...onPath, ...usualPlaces()]).find(runs);
  if (found) return found;
  throw new Error(
    wanted
      ? `KIVORA_BROWSER names "${wanted}", which is not a program that runs here.`
      : 'No Chromium-family browser was found. Install Chromium, Chrome or Edge, or set KIVORA_BROWSER to its path.',
  );
}
