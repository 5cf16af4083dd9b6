import type { BackendMessages, OutputItem } from '../../shared/backend';
import type { OpenDatasets } from '../datasets/openDatasets';
import type { MainWindow } from '../mainWindow';
import type { BackendMessage } from './session';

export interface Receivers {
  window: MainWindow;
  datasets: Pick<OpenDatasets, 'describe' | 'update'>;
  log: (message: string, event: string) => void;
  sessionReady: () => void;
}

type ByType = { [Type in keyof BackendMessages]: (message: BackendMessages[Type]) => void };

/** Hands each backend message to whom it concerns; whoever has asked gets the answer besides. */
export function dispatcher({ window, datasets, log, sessionReady }: Receivers) {
  const byType: ByType = {
    init_done: sessionReady,
    rccolprop: (message) => datasets.describe(message),
    processing_done: (message) => void (message.datasets && datasets.update(message.datasets)),
    syntax: (message) => window.tell('showSyntax', message),
    openerrorsink: (message) => window.tell('showOutput', message),
    openesuccesssink: (message) => window.tell('showOutput', message),
    jumpCursor: (message) => window.tell('jumpCursor', message),
    updateCommand: (message) => window.tell('updateCommand', message),
    rhelp: ({ cmd }) => window.tell('showRHelp', { cmd }),
    notice: ({ message }) => window.tell('showNotice', { message }),
    error_dialog: ({ message, error }) => void window.showError(message, error),
    git_clone: () => window.tell('marketplaceChanged'),
  };

  return (message: BackendMessage) => {
    const { type = '', id, parent_id } = message;
    if (Object.hasOwn(byType, type)) byType[type as keyof ByType](message as never);
    else if (parent_id != null) window.tell('showOutput', message as unknown as OutputItem);
    else if (id == null || type === 'exception') log(String(message.message ?? type), 'onmessage');
  };
}
