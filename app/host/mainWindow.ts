import type { Box, BoxAnswer } from '../shared/desktop';
import type { Send } from '../shared/link';
import type { LogRecord, WindowCalls } from '../shared/messages';
import type { ShellWindow } from '../shell/host/shell';

/** What the host's parts say to the page and the person. */
export interface MainWindow {
  ask: Send<WindowCalls>;
  /** Says something that needs no answer. */
  tell: <Name extends keyof WindowCalls>(
    name: Name,
    ...ask: WindowCalls[Name]['ask'] extends undefined ? [] : [ask: WindowCalls[Name]['ask']]
  ) => void;
  /** Covers the datasets, and says what is under way, until the work has ended in one way or another. */
  busy: <Result>(what: string, work: Promise<Result>) => Promise<Result>;
  /** Says at the foot of the window what goes on beside the person's work. */
  showStatus: (status: string) => void;
  /** Tells a page that was loaded anew what is under way. */
  showWork: () => void;
  showBox: (box: Box) => Promise<BoxAnswer>;
  showError: (title: string, message: string) => Promise<void>;
}

/** Reaches the window from the first moment on: what is said before it has opened waits. */
export function mainWindow(
  opened: () => Promise<Pick<ShellWindow<WindowCalls>, 'send'>>,
  log: (record: LogRecord) => void,
): MainWindow {
  const underWay: string[] = [];
  let besides = '';
  const window: MainWindow = {
    ask: async (name, ...rest) => (await opened()).send(name, ...rest),
    tell: (name, ...rest) =>
      void window.ask(name, ...rest).catch(({ message }) => log({ message: `${name}: ${message}` })),
    async busy(what, work) {
      underWay.push(what);
      window.showWork();
      try {
        return await work;
      } finally {
        underWay.splice(underWay.indexOf(what), 1);
        window.showWork();
      }
    },
    showStatus(status) {
      besides = status;
      window.tell('showStatus', { status });
    },
    showWork() {
      window.tell('showBusy', { what: underWay.at(-1) ?? null });
      if (besides) window.showStatus(besides);
    },
    showBox: (box) => window.ask('showBox', box),
    async showError(title, message) {
      await window.showBox({ kind: 'error', title, message, buttons: ['OK'] });
    },
  };
  return window;
}
