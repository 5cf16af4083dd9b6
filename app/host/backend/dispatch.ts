import type { BackendMessages, OutputItem } from '../../shared/backend';
import type { OpenDatasets } from '../datasets/openDatasets';
import type { MainWindow } from '../mainWindow';
import type { WorkKeeper } from '../work';
import type { BackendMessage } from './session';

interface Receivers {
  window: MainWindow;
  show: WorkKeeper['show'];
  datasets: Pick<OpenDatasets, 'describe' | 'update'>;
  log: (message: string, event: string) => void;
  sessionReady: () => void;
}

type ByType = { [Type in keyof BackendMessages]: (message: BackendMessages[Type]) => void };

/** Hands each backend message to whom it concerns; whoever has asked gets the answer besides. */
export function dispatcher({ window, show, datasets, log, sessionReady }: Receivers) {
  const byType: ByType = {
    init_done: sessionReady,
    rccolprop: (message) => datasets.describe(message),
    processing_done: (message) => void (message.datasets && datasets.update(message.datasets)),
    syntax: (message) => show('showSyntax', message),
    openerrorsink: (message) => show('showOutput', message),
    openesuccesssink: (message) => show('showOutput', message),
    jumpCursor: (message) => window.tell('jumpCursor', message),
    updateCommand: (message) => show('updateCommand', message),
    editRefused: (message) => show('editRefused', message),
    rhelp: ({ cmd }) => window.tell('showRHelp', { cmd }),
    notice: ({ message }) => window.tell('showNotice', { message }),
    error_dialog: ({ message, error }) => void window.showError(message, error),
  };

  return (message: BackendMessage) => {
    const { type = '', id, parent_id } = message;
    if (Object.hasOwn(byType, type)) byType[type as keyof ByType](message as never);
    else if (parent_id != null) show('showOutput', message as unknown as OutputItem);
    else if (id == null || type === 'exception') log(String(message.message ?? type), 'onmessage');
  };
}
