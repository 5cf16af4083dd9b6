// biome-ignore-all lint/suspicious/noTemplateCurlyInString: these are the placeholders of the configuration file
import { expect, test } from 'vitest';
import { DefaultAppConfigurations } from '../../shared/settings';
import type { Configuration } from '../configuration';
import { spawnOptions } from './spawnOptions';

const set = (env: Record<string, string>) => ({ pythonPath: 'sh', scriptPath: 'start.sh', env });
const configuration = {
  pyOptions: set({ HOME: '${HOME}', TZ: '${TZ}', LIBRARY: '${HOME}/library', TMP: '/old' }),
  pyOptionsWin: set({ R_HOME: 'R' }),
  pyOptionsMacOs: set({ R_HOME: 'R', PYTHONPATH: 'lib:site', TMP: '/own', R_USER: 'user' }),
} as Configuration;

const system = { TNS_ADMIN: '/system' };
const app = '/app';

test.each<[string, NodeJS.Platform, string, object, NodeJS.ProcessEnv, object]>([
  [
    'the placeholders are filled, and a variable that comes to nothing is left out',
    'linux',
    'prod',
    {},
    { HOME: '/home/ann' },
    { HOME: '/home/ann', LIBRARY: '/home/ann/library', TMP: '/chosen', TNS_ADMIN: '' },
  ],
  [
    "the system's database folder comes first",
    'win32',
    'prod',
    { tnsadminpath: '/mine' },
    system,
    { R_HOME: `${app}/R`, R_HOME_DIR: `${app}/R`, R_USER: '/documents', TNS_ADMIN: '/system' },
  ],
  [
    'the person can turn that off; a development run keeps the R that it is given',
    'darwin',
    'dev',
    { tnsadminpath: '/mine', useSysTnsAdmin: false },
    system,
    {
      R_HOME: 'R',
      R_HOME_DIR: 'R',
      FONTCONFIG_PATH: 'R/fontconfig',
      PYTHONPATH: `${app}/lib:${app}/site:`,
      R_USER: `${app}/user`,
      TMP: '/own',
      TNS_ADMIN: '/mine',
    },
  ],
])('%s', (_, platform, mode, settings, variables, env) => {
  const surroundings = {
    platform,
    applicationFolder: app,
    documents: '/documents',
    usertemp: '/chosen',
    variables,
  };
  const options = spawnOptions(
    { ...configuration, mode },
    { ...DefaultAppConfigurations, appencoding: 'latin1', ...settings },
    surroundings,
  );
  expect(options).toEqual({ ...set(env as never), ...(platform === 'win32' && { encoding: 'latin1' }) });
});
