import type { Shell } from '../shell/host/shell';
import type { Configuration } from './configuration';
import { checkEULAflag } from './consent';
import type { Log } from './log';
import type { MainWindow } from './mainWindow';
import type { CoreModule } from './modules/coreModules';
import { updatePackages } from './modules/updates';
import type { Store } from './store';
import { chooseTemporaryFolder } from './temporary';

interface Surroundings {
  shell: Shell;
  window: MainWindow;
  mayClose: () => boolean | Promise<boolean>;
  settings: Store;
  log: Log;
  configuration: Configuration;
  applicationFolder: string;
  modules: CoreModule[];
  /** Why no temporary folder can be used. */
  problem?: string;
}

/**
 * What a production build settles with the person, while the window is loading. Nobody waits for the updates:
 * they count from the next start on.
 */
export async function startChecks(surroundings: Surroundings) {
  const { shell, window, mayClose, settings, log, configuration, applicationFolder, modules, problem } =
    surroundings;
  if (problem) await chooseTemporaryFolder(shell, problem);
  if (process.platform === 'darwin') await checkEULAflag(shell, settings, applicationFolder);
  if (settings.get('updateAlert') === true) {
    await settings.delete('updateAlert');
    const message = 'Some core components of Kivora Statistics Application was updated';
    void window.showBox({ kind: 'info', title: 'Update info', message, buttons: ['OK'] });
  }

  const updated = await updatePackages(modules, {
    host: configuration.addresses.releases,
    notice: (message) => window.tell('showNotice', { message }),
    log: (message) => log.write({ message, source: 'updater', event: '' }),
  });
  if (!updated) return;
  await settings.set({ updateAlert: true });
  const { button } = await window.showBox({
    kind: 'question',
    title: 'Update info',
    message: 'Core components have been updated. The new ones are used after a restart.',
    buttons: ['Restart', 'Later'],
  });
  if (button === 'Restart' && (await mayClose())) await shell.relaunch();
}
