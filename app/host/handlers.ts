import { mkdir } from 'node:fs/promises';
import type { RunRequest } from '../shared/backend';
import type { DesktopHostCalls } from '../shared/desktop';
import type { Handlers } from '../shared/link';
import type { HostCalls } from '../shared/messages';
import { rString } from '../shared/rText';
import type { BackendSession } from './backend/session';
import { openFilters } from './datasets/fileTypes';
import type { DatasetOpening } from './datasets/opening';
import type { LoadedDatasets } from './datasets/registry';
import type { DatasetSaving } from './datasets/saving';
import { hasWritePermission } from './datasets/writePermission';
import type { Log } from './log';
import type { MainWindow } from './mainWindow';
import type { MenuHandlers } from './menu/openMenu';
import { getAppConfigFromFile, getThemeFromStore } from './settings';
import type { Store } from './store';
import type { Usage } from './usage';

export interface Services {
  menu: MenuHandlers;
  window: MainWindow;
  session: BackendSession;
  settings: Store;
  loaded: LoadedDatasets;
  opening: DatasetOpening;
  saving: DatasetSaving;
  log: Log;
  usage: Usage;
  modules: Promise<string[]>;
  pageReady: () => void;
}

/** Files that are no datasets: the window reads them itself. */
const windowFiles = [
  { pattern: /\.Kmd$/i, call: 'importDocument' },
  { pattern: /\.R$/i, call: 'importScript' },
] as const;

/** What the page can ask of the host. */
export function hostHandlers(services: Services): Omit<Handlers<HostCalls>, keyof DesktopHostCalls> {
  const { menu, window, session, settings, loaded, opening, saving, log, usage, modules, pageReady } =
    services;

  function run(word: 'r' | 'py', request: RunRequest) {
    const { cmd = 'message("Error in passed command")', datasetName } = request;
    if (datasetName !== undefined && cmd.includes(`KivocloseDataset(${rString(datasetName)})`)) {
      loaded.delete(datasetName);
    }
    if (!cmd.trim()) window.tell('processingDone', request);
    else
      session.run(word, {
        ...request,
        cmd,
        ...(settings.get('debugRCode') === true && { log_command: true }),
      });
  }

  return {
    listModules: () => modules,
    pageReady,
    ...menu,

    runR: (request) => run('r', request),
    runPython: (request) => run('py', request),
    restartR() {
      window.tell('showBusy');
      session.restart();
    },
    showRHelp: (request) => session.write('rhelp', request),
    fillControl: (request) => session.write('updatemodal', request),

    openBlankDataset: (request) => session.write('openblankds', request),
    fetchRows: (request) => session.write('refresh', request),
    async openFile({ path }) {
      if (path !== undefined) return opening.openDataFile(path);
      const picker = { kind: 'open', title: 'Open File', button: 'Open', filters: openFilters } as const;
      const picked = await window.ask('pickPath', picker);
      if (picked === null) return;
      const toWindow = windowFiles.find(({ pattern }) => pattern.test(picked));
      if (!toWindow) {
        usage.event({ category: 'file', action: 'open', title: '' });
        return opening.openDataFile(picked);
      }
      window.tell('showBusy');
      await window
        .ask(toWindow.call, { path: picked })
        .catch(({ message }) => window.showError(`Can't open "${picked}"`, message));
      window.tell('hideBusy');
    },
    saveDataset: ({ datasetName }) => saving.save(datasetName),
    saveDatasetAs: ({ datasetName }) => saving.saveAs(datasetName),

    async saveSettings(changed) {
      await settings.set(changed);
      window.tell('applySettings', getAppConfigFromFile(settings));
    },
    async savePlotTheme(changed) {
      await settings.set(changed);
      window.tell('applyPlotTheme', getThemeFromStore(settings));
    },

    mayWriteInto: ({ folder }) =>
      mkdir(folder, { recursive: true }).then(
        () => hasWritePermission(folder),
        () => false,
      ),

    log: log.write,
    usageEvent: usage.event,
  };
}
