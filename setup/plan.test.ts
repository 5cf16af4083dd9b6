import { expect, test } from 'vitest';
import { planSetUp } from './plan.js';

const whole = {
  r: true,
  browser: true,
  packages: [] as string[],
  extras: [] as string[],
  debianR: true,
  offered: new Set(['r-base-core', 'r-base-dev', 'r-cran-data.table', 'chromium', 'python3-matplotlib']),
  mayInstall: true,
};
const nothingOffered = { debianR: false, offered: new Set<string>(), mayInstall: false };
const advice = (text: string) => [expect.stringContaining(text)];

test.each([
  ['nothing missing', {}, { apt: [], cran: [], advice: [] }],
  [
    'a fresh Debian',
    { r: false, browser: false, packages: ['data.table'], extras: ['python3-matplotlib'] },
    { apt: ['python3-matplotlib', 'r-base-core', 'r-cran-data.table', 'chromium'], cran: [], advice: [] },
  ],
  [
    'a package that Debian lacks',
    { packages: ['data.table', 'rare'] },
    { apt: ['r-cran-data.table'], cran: ['rare'], advice: [] },
  ],
  [
    "an R of the person's own, which Debian's packages do not fit",
    { debianR: false, packages: ['data.table'] },
    { apt: [], cran: ['data.table'], advice: [] },
  ],
  [
    'no right to install, where R can help itself',
    { mayInstall: false, packages: ['data.table'], extras: ['python3-matplotlib'] },
    { apt: [], cran: ['data.table'], advice: [] },
  ],
  [
    'no right to install what R needs',
    { mayInstall: false, r: false, packages: ['data.table'] },
    {
      apt: [],
      cran: [],
      advice: advice('apt-get install --no-install-recommends r-base-core r-cran-data.table'),
    },
  ],
  ['no R and no apt', { ...nothingOffered, r: false }, { apt: [], cran: [], advice: advice('Install R') }],
  [
    'no browser and no apt',
    { ...nothingOffered, browser: false },
    { apt: [], cran: [], advice: advice('Chrome') },
  ],
])('%s', (_, machine, plan) => expect(planSetUp({ ...whole, ...machine })).toEqual(plan));
