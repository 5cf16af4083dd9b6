import type { Shell } from '../../shell/host/shell';
import type { BackendSession } from '../backend/session';
import type { Log } from '../log';
import type { MainWindow } from '../mainWindow';
import type { Store } from '../store';

export interface MenuFiles {
  /** The program's own menu. */
  own: string;
  /** The list of markets. */
  marketplace: Promise<string>;
  /** Where relative paths of markets begin. */
  applicationFolder: string;
}

/** What the menu and the Dialog Marketplace work with. */
export interface MenuServices {
  menuFiles: MenuFiles;
  shell: Pick<Shell, 'folders' | 'serveFile' | 'openOutside'>;
  settings: Store;
  window: MainWindow;
  session: Pick<BackendSession, 'ask'>;
  log: Pick<Log, 'hide'>;
}
