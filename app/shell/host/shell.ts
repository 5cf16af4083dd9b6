import type { Box, BoxAnswer, DesktopHostCalls, DesktopWindowCalls, Picker } from '../../shared/desktop';
import type { Calls, Handlers, Send } from '../../shared/link';
import type { Frame, Size } from './screen';

export interface WindowOptions<Ours extends Calls<Ours>> {
  /** The page's path, such as "/index.html". */
  page: string;
  /** What the page may ask of the program, beside the desktop's own calls. */
  handlers: Omit<Handlers<Ours>, keyof DesktopHostCalls>;
  /** Asked when the person wants to close the window; it stays unless the answer is true. */
  mayClose?: () => boolean | Promise<boolean>;
  /** Also the size that the window begins with. */
  leastSize: Size;
}

/** The program's window; what is sent before its page has connected waits for it. */
export interface ShellWindow<Theirs extends Calls<Theirs>> extends Frame {
  send: Send<Theirs>;
}

/** The operating system's side of a desktop program. */
export interface Shell {
  folders: {
    userData: string;
    documents: string;
    temporary: string;
    /** The folder that `userData` stands in for, because nothing can be written there. */
    unwritable?: string;
  };
  openWindow<Theirs extends DesktopWindowCalls & Calls<Theirs>, Ours extends DesktopHostCalls & Calls<Ours>>(
    options: WindowOptions<Ours>,
  ): Promise<ShellWindow<Theirs>>;
  /** Brings the window to the front once it is open; gives its address where the person has to open it. */
  showWindow(): Promise<string>;
  /** Serves the files of a folder to the program's own page below `prefix`, seen from theirs; gives its address. */
  serveFolder(prefix: string, folder: string): string;
  /** Serves one file; gives its address, which is a new one each time. */
  serveFile(path: string): string;
  showBox(box: Box): Promise<BoxAnswer>;
  pickPath(picker: Picker): Promise<string | null>;
  /** Opens an http, https or mailto address, or a file, in the system's own program. */
  openOutside(target: string): Promise<void>;
  /** What the program still has to do before it ends, however it comes to that; `quit` and `relaunch` wait for it. */
  beforeQuit(work: () => Promise<void>): void;
  relaunch(): Promise<never>;
  quit(code?: number): Promise<never>;
}
