import type { HostCalls, WindowCalls } from '../shared/messages';
import type { Shell, ShellWindow } from '../shell/host/shell';
import type { BashShell } from './backend/bashShell';
import { dispatcher } from './backend/dispatch';
import { failureReports } from './backend/failures';
import { launchFailure } from './backend/launchFailure';
import { BackendSession } from './backend/session';
import { OpenDatasets } from './datasets/openDatasets';
import { DatasetOpening } from './datasets/opening';
import { DatasetSaving } from './datasets/saving';
import { hostHandlers } from './handlers';
import type { Log } from './log';
import { mainWindow } from './mainWindow';
import { meeting } from './meeting';
import type { MenuFiles } from './menu/menuServices';
import { openMenu } from './menu/openMenu';
import type { Store } from './store';
import type { Usage } from './usage';
import { workKeeper } from './work';

interface Parts {
  shell: Shell;
  menuFiles: MenuFiles;
  startR: () => BashShell;
  settings: Store;
  log: Log;
  usage: Usage;
  /** The folder that R puts plots into. */
  plots: string;
  /** The addresses of the core modules' scripts. */
  modules: Promise<string[]>;
  /** Covers the window until there is something to work on. */
  splash: boolean;
  supportPage?: string;
}

/**
 * Starts the R session and opens the main window, both at once, and joins them. R comes first, because it
 * takes longer.
 */
export function openWorkbench(parts: Parts) {
  const { shell, menuFiles, startR, settings, log, usage, plots, modules, splash, supportPage } = parts;
  const logBackend = (message: string, event: string) => log.write({ message, source: 'pyshell', event });
  const session = new BackendSession(startR);
  const window = mainWindow(() => opened, log.write);
  settings.unsaved = ({ message }) => {
    // Once is enough: the next writes fail for the same reason.
    settings.unsaved = () => {};
    void window.showError(
      "Can't save the settings",
      `${message}\nWhat you change holds until the program ends.`,
    );
  };
  const work = workKeeper(window, plots);
  const datasets = new OpenDatasets(window, session);
  const files = { window, session, settings, datasets, log };
  const opening = new DatasetOpening(files);
  const saving = new DatasetSaving(files, opening);
  const met = meeting({ window, session, settings, datasets, opening, splash });
  const { mayClose, sessionReady } = met;
  const launchFailed = launchFailure({ window, shell, usage, supportPage });
  session.listener = {
    message: dispatcher({ window, show: work.show, datasets, log: logBackend, sessionReady }),
    ...failureReports({ window, log: logBackend, isReady: () => session.ready, launchFailed }),
    log: logBackend,
  };
  const opened: Promise<ShellWindow<WindowCalls>> = shell.openWindow<WindowCalls, HostCalls>({
    page: '/index.html',
    mayClose,
    leastSize: { width: 1280, height: 760 },
    handlers: hostHandlers({
      menu: openMenu({ menuFiles, shell, settings, window, session, log }),
      window,
      session,
      settings,
      datasets,
      opening,
      saving,
      log,
      usage,
      modules,
      work,
      serveFile: shell.serveFile,
      meeting: met,
    }),
  });
  return { session, window, opened, mayClose };
}
