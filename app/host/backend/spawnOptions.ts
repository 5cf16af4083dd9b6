import { join, resolve } from 'node:path';
import type { Settings } from '../../shared/settings';
import type { Configuration, OptionSet } from '../configuration';
import { fillPlaceholders } from '../placeholders.js';

export interface Surroundings {
  platform: NodeJS.Platform;
  applicationFolder: string;
  documents: string;
  /** The temporary folder of this run. */
  usertemp: string;
  /** Fill the placeholders of the option set. */
  variables: NodeJS.ProcessEnv;
}

type DatabaseAndEncoding = Pick<Settings, 'useSysTnsAdmin' | 'tnsadminpath' | 'appencoding'>;

/** How the backend is started on this platform. */
export function spawnOptions(
  configuration: Configuration,
  settings: DatabaseAndEncoding,
  { platform, applicationFolder, documents, usertemp, variables }: Surroundings,
): OptionSet {
  const production = configuration.mode === 'prod';
  const inApplication = (path: string) => resolve(applicationFolder, path);
  const fill = ({ env, ...set }: OptionSet) => ({ set, env: fillPlaceholders(env, variables) });
  const TNS_ADMIN = (settings.useSysTnsAdmin && variables.TNS_ADMIN) || settings.tnsadminpath;

  if (platform === 'darwin') {
    const { env, set } = fill(configuration.pyOptionsMacOs);
    const home = env.R_HOME && (production ? inApplication(env.R_HOME) : env.R_HOME);
    return {
      ...set,
      env: {
        ...env,
        TNS_ADMIN,
        ...(home && { R_HOME: home, R_HOME_DIR: home, FONTCONFIG_PATH: join(home, 'fontconfig') }),
        ...(env.R_USER && { R_USER: inApplication(env.R_USER) }),
        ...(env.PYTHONPATH && {
          PYTHONPATH: env.PYTHONPATH.split(':')
            .map((entry) => `${inApplication(entry)}:`)
            .join(''),
        }),
      },
    };
  }

  if (platform === 'win32') {
    const { env, set } = fill(production ? configuration.pyOptionsWin : configuration.pyOptions);
    const home = env.R_HOME && (production ? inApplication(env.R_HOME) : env.R_HOME);
    return {
      ...set,
      encoding: settings.appencoding as OptionSet['encoding'],
      env: {
        ...env,
        TNS_ADMIN,
        R_USER: documents,
        ...(home && { R_HOME: home, R_HOME_DIR: home }),
        ...(!production && { TMP: usertemp }),
      },
    };
  }

  const { env, set } = fill(configuration.pyOptions);
  return { ...set, env: { ...env, TNS_ADMIN, TMP: usertemp } };
}
