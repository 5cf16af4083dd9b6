import type {
  ColumnsMessage,
  DataPage,
  DoneMessage,
  FilledControl,
  OutputItem,
  SyntaxMessage,
  WorksheetsMessage,
} from '../../shared/backend';
import type { WindowCalls } from '../../shared/messages';
import type { DatasetOpening, OpenFailure } from '../datasets/opening';
import type { LoadedDatasets } from '../datasets/registry';
import type { MainWindow } from '../mainWindow';
import type { BackendMessage, Complaint } from './session';

export interface Receivers {
  window: MainWindow;
  loaded: LoadedDatasets;
  opening: Pick<DatasetOpening, 'begin' | 'register' | 'chooseWorksheet' | 'fail'>;
  log: (message: string, event: string) => void;
  sessionReady: () => void;
}

/** Hands each backend message to whom it concerns. */
export function dispatcher({ window, loaded, opening, log, sessionReady }: Receivers) {
  async function removeNullDatasets(names: string[]) {
    // The answer may be about datasets of an earlier session, or be the second one.
    const lost = names.filter((name) => loaded.delete(name));
    if (!lost.length) return;
    const [what, are] = lost.length === 1 ? ['dataset', 'is'] : ['datasets', 'are'];
    const quoted = lost.map((name) => `'${name}'`).join(', ');
    const message = `The ${what} ${quoted} ${are} NULL and will be removed from the datagrid.`;
    await window.showBox({ kind: 'info', message, buttons: ['OK'] });
    for (const datasetName of lost) window.tell('closeDatasetTab', { datasetName });
  }

  const byType: Record<string, (message: never) => void> = {
    worksheets: (message: WorksheetsMessage) => void opening.chooseWorksheet(message),
    rccolprop(message: ColumnsMessage) {
      opening.register(message);
      window.tell('showColumns', message);
    },
    modalUpdate(message: FilledControl) {
      const { element_id, content } = message;
      if (element_id === 'isDSnull') void removeNullDatasets(content as string[]);
      else if (element_id) window.tell('controlFilled', message);
    },
    syntax(message: SyntaxMessage) {
      opening.begin(message.parent_id);
      window.tell('showSyntax', message);
    },
    rinfo: () => window.tell('hideBusy'),
    init_done: sessionReady,
    jumpCursor: (message: { position: number }) => window.tell('jumpCursor', message),
    updateCommand: (message: WindowCalls['updateCommand']['ask']) => window.tell('updateCommand', message),
    git_clone: () => window.tell('marketplaceChanged'),
    rhelp: ({ cmd }: { cmd: string }) => window.tell('showRHelp', { cmd }),
    notice: ({ message }: { message: string }) => window.tell('showNotice', { message }),
    error_dialog: ({ message, error }: Complaint) => void window.showError(message, error),
    openerrorsink(message: OpenFailure & OutputItem) {
      void opening.fail(message);
      window.tell('showOutput', message);
    },
    openesuccesssink: (message: OutputItem) => window.tell('showOutput', message),
    processing_done: (message: DoneMessage) => window.tell('processingDone', message),
  };

  return (message: BackendMessage) => {
    const { type = '' } = message;
    if (message.refresh === true) {
      window.tell('showDataPage', message.message as DataPage);
    } else if ('df' in message) {
      window.tell('showDataPage', message as unknown as DataPage);
    } else if (Object.hasOwn(byType, type)) {
      byType[type]?.(message as never);
    } else if (message.parent_id != null) {
      window.tell('showOutput', message as unknown as OutputItem);
    } else {
      const text = String(message.message ?? type);
      if (type === 'exception') window.tell('hideBusy');
      if (text.includes('CLIENT_EXCEPTION (openblank):'))
        void window.showError("Can't make a blank dataset", text);
      log(text, 'onmessage');
    }
  };
}
