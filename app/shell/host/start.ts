import { mkdir } from 'node:fs/promises';
import type { DesktopHostCalls, DesktopWindowCalls } from '../../shared/desktop';
import type { Handlers } from '../../shared/link';
import { fileHandlers } from './files';
import { standardFolders } from './folders';
import { startServer } from './server';
import type { Shell, ShellWindow } from './shell';
import { windowLine } from './window';

/** Starts the desktop's side of the program; `pages` is the folder of its built pages. */
export async function startShell({ name, pages }: { name: string; pages: string }): Promise<Shell> {
  const folders = standardFolders(name);
  await mkdir(folders.userData, { recursive: true });
  const lines = new Map<string, ReturnType<typeof windowLine>>();
  const server = await startServer(pages, (socket, page, id) => {
    const line = lines.get(page);
    if (line) line.join(socket, id);
    else socket.close(4000);
  });
  let front: ShellWindow<DesktopWindowCalls> | undefined;

  let lastWork = async () => {};

  const shell: Shell = {
    folders,
    async openWindow(options) {
      let closed = () => {};
      const whenClosed = new Promise<void>((resolve) => {
        closed = resolve;
      });
      const desktop: Handlers<DesktopHostCalls> = {
        ...fileHandlers,
        minimiseWindow: () => {},
        toggleMaximised: () => {},
        closeWindow: async () => {
          if ((await options.mayClose?.()) ?? true) await close();
        },
        openOutside: ({ target }) => shell.openOutside(target),
      };
      // biome-ignore lint/suspicious/noExplicitAny: the two halves together are all that the page may ask
      const line = windowLine<any, any>({ ...options.handlers, ...desktop }, () => close());
      async function close() {
        line.end();
        lines.delete(options.page);
        closed();
        if (lines.size === 0) await shell.quit();
      }
      lines.set(options.page, line);
      console.log(`${name} is ready at ${server.address(options.page)}`);
      const nothing = async () => {};
      const opened = {
        send: line.send,
        show: nothing,
        maximise: nothing,
        minimise: nothing,
        restore: nothing,
        close,
        closed: whenClosed,
      };
      front = opened;
      return opened;
    },
    serveFolder: server.serveFolder,
    showBox: async (box) => {
      if (!front) throw new Error('No window is open to show a box in.');
      return front.send('showBox', box);
    },
    pickPath: async (picker) => {
      if (!front) throw new Error('No window is open to pick a file in.');
      return front.send('pickPath', picker);
    },
    openOutside: async () => {},
    beforeQuit: (work) => {
      lastWork = work;
    },
    relaunch: async () => process.exit(0),
    quit: async (code = 0) => {
      await lastWork();
      process.exit(code);
    },
  };
  return shell;
}
