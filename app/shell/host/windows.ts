import type { DesktopHostCalls, DesktopWindowCalls } from '../../shared/desktop';
import type { Calls, Handlers, Send } from '../../shared/link';
import { programEnded } from '../../shared/steadyLine';
import { windowLine } from './line';
import type { Frame, Screen } from './screen';
import { framed, startServer } from './server';
import type { ShellWindow, WindowOptions } from './shell';

interface Surroundings {
  name: string;
  pages: string;
  screen: Screen;
  /** What every page may ask, beside the calls for its own window. */
  desktop: Omit<Handlers<DesktopHostCalls>, 'minimiseWindow' | 'toggleMaximised' | 'closeWindow'>;
  lastClosed(): void;
}

/** The program's open windows, each with its page and the line to it. */
export async function programWindows({ name, pages, screen, desktop, lastClosed }: Surroundings) {
  const open = new Map<string, Pick<ReturnType<typeof windowLine>, 'send' | 'join'>>();
  const server = await startServer(name, pages, (socket, page, ...visit) => {
    const window = open.get(page);
    if (window) window.join(socket, ...visit);
    else socket.close(programEnded);
  });

  async function openWindow<
    Theirs extends DesktopWindowCalls & Calls<Theirs>,
    Ours extends DesktopHostCalls & Calls<Ours>,
  >(options: WindowOptions<Ours>): Promise<ShellWindow<Theirs>> {
    const { page, hidden = false, minWidth = 0, minHeight = 0, width = 0, height = 0 } = options;
    let frame: Frame | undefined;

    let asking = false;
    async function askToClose() {
      if (asking) return;
      asking = true;
      try {
        if ((await options.mayClose?.()) ?? true) await frame?.close();
      } finally {
        asking = false;
      }
    }

    const own: Handlers<DesktopHostCalls> = {
      ...desktop,
      minimiseWindow: () => frame?.minimise(),
      toggleMaximised: () => frame?.toggleMaximised(),
      closeWindow: askToClose,
    };
    const line = windowLine<Theirs, Ours>({ ...options.handlers, ...own } as Handlers<Ours>, () =>
      frame?.pageLeft(),
    );
    open.set(page, line as unknown as ReturnType<typeof windowLine>);

    let closed = () => {};
    const whenClosed = new Promise<void>((resolve) => {
      closed = resolve;
    });
    frame = await screen.open({
      name,
      address: server.base + framed + page,
      cookie: server.cookie,
      openAddress: server.address(framed + page),
      size: { width: Math.max(width, minWidth), height: Math.max(height, minHeight), minWidth, minHeight },
      hidden,
      closing: () => void askToClose(),
      closed() {
        line.end();
        open.delete(page);
        closed();
        if (open.size === 0) lastClosed();
      },
    });
    return { ...frame, send: line.send, closed: whenClosed };
  }

  return {
    openWindow,
    /** The way to ask the window that the person sees: the newest one. */
    front(): Send<DesktopWindowCalls> {
      const window = [...open.values()].at(-1);
      if (!window) throw new Error('No window is open.');
      return window.send as Send<DesktopWindowCalls>;
    },
    serveFolder: server.serveFolder,
    serveFile: server.serveFile,
    end: server.end,
  };
}
