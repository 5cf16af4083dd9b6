import { rString } from '../shared/rText';
import type { BackendSession } from './backend/session';
import type { DatasetOpening } from './datasets/opening';
import type { LoadedDatasets } from './datasets/registry';
import type { MainWindow } from './mainWindow';
import { getAppConfigFromFile, getThemeFromStore } from './settings';
import type { Store } from './store';

interface Guests {
  window: MainWindow;
  session: BackendSession;
  settings: Store;
  loaded: LoadedDatasets;
  opening: DatasetOpening;
}

/** Brings page and R session together; either may come first, and either may come anew. */
export function meeting({ window, session, settings, loaded, opening }: Guests) {
  let pageIsReady = false;
  let hadSession = false;
  const applySettings = () => window.tell('applySettings', getAppConfigFromFile(settings));
  return {
    /** A page that never came up has nothing to save. */
    mayClose: () => !pageIsReady || window.ask('mayClose'),
    pageReady() {
      pageIsReady = true;
      if (hadSession) window.tell('hideBusy');
      window.tell('applyPlotTheme', getThemeFromStore(settings));
      applySettings();
      if (!session.ready) return;
      if (loaded.size === 0) window.tell('backendReady');
      for (const name of loaded.keys()) {
        session.run('r', { cmd: `KivoLoadRefresh(${rString(name)})`, eval: true, datasetName: '' });
      }
    },
    sessionReady() {
      hadSession = true;
      const before = [...loaded.values()];
      loaded.clear();
      if (!pageIsReady) return;
      applySettings();
      window.tell('backendReady');
      void opening.openAgain(before);
    },
  };
}
