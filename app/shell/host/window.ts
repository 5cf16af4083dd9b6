import type { DesktopHostCalls, DesktopWindowCalls } from '../../shared/desktop';
import type { Calls, Handlers, Send } from '../../shared/link';
import { programEnded } from '../../shared/steadyLine';
import { framed } from './framePage';
import { windowLine } from './line';
import type { Frame, Screen } from './screen';
import { startServer } from './server';
import type { ShellWindow, WindowOptions } from './shell';

interface Surroundings {
  name: string;
  pages: string;
  screen: Screen;
  /** What the page may ask, beside the calls for its own window. */
  desktop: Omit<Handlers<DesktopHostCalls>, 'minimiseWindow' | 'toggleMaximised' | 'closeWindow'>;
  closed(): void;
}

/** The program's window, the page in it and the line to that. */
export async function programWindow({ name, pages, screen, desktop, closed }: Surroundings) {
  let line: Pick<ReturnType<typeof windowLine>, 'send' | 'join'> | undefined;
  let isOpen = (_: Frame) => {};
  const opened = new Promise<Frame>((resolve) => {
    isOpen = resolve;
  });
  let wasSeen = false;
  let askToClose = async () => closed();
  const server = await startServer(name, pages, (socket, ...visit) => {
    wasSeen = true;
    if (line) line.join(socket, ...visit);
    else socket.close(programEnded);
  });

  async function open<
    Theirs extends DesktopWindowCalls & Calls<Theirs>,
    Ours extends DesktopHostCalls & Calls<Ours>,
  >({ page, handlers, mayClose, leastSize }: WindowOptions<Ours>): Promise<ShellWindow<Theirs>> {
    let frame: Frame | undefined;

    let question: Promise<void> | undefined;
    async function ask() {
      if ((await mayClose?.()) ?? true) await frame?.close();
    }
    askToClose = () => {
      question ??= ask().finally(() => {
        question = undefined;
      });
      return question;
    };

    const own: Handlers<DesktopHostCalls> = {
      ...desktop,
      minimiseWindow: () => frame?.minimise(),
      toggleMaximised: () => frame?.toggleMaximised(),
      closeWindow: askToClose,
    };
    const link = windowLine<Theirs, Ours>({ ...handlers, ...own } as Handlers<Ours>, () => frame?.pageLeft());
    line = link as unknown as typeof line;

    frame = await screen.open({
      name,
      address: server.base + framed + page,
      cookie: server.cookie,
      openAddress: server.address(framed + page),
      leastSize,
      closing: () => void askToClose(),
      closed() {
        link.end();
        line = undefined;
        closed();
      },
    });
    isOpen(frame);
    return { ...frame, send: link.send };
  }

  return {
    open,
    show: async () => (await opened).show(),
    /** Closes the window unless the person wants to keep it; done when there is an answer. */
    askToClose: () => askToClose(),
    /** Whether a page has ever come, so that there may be something open. */
    wasSeen: () => wasSeen,
    /** Asks the page, for parts that have not opened the window. */
    send: ((...call) => {
      if (!line) throw new Error('No window is open.');
      return (line.send as Send<DesktopWindowCalls>)(...call);
    }) as Send<DesktopWindowCalls>,
    serveFolder: server.serveFolder,
    serveFile: server.serveFile,
    end: server.end,
  };
}
