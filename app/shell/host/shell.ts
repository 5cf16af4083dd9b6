import type { Box, BoxAnswer, DesktopHostCalls, DesktopWindowCalls, Picker } from '../../shared/desktop';
import type { Calls, Handlers, Send } from '../../shared/link';

export interface WindowOptions<Ours extends Calls<Ours>> {
  /** The page's path, such as "/index.html". */
  page: string;
  /** What the page may ask of the program, beside the desktop's own calls. */
  handlers: Omit<Handlers<Ours>, keyof DesktopHostCalls>;
  /** Asked when the person wants to close the window; without an answer of true it stays. */
  mayClose?: () => boolean | Promise<boolean>;
  width?: number;
  height?: number;
  minWidth?: number;
  minHeight?: number;
  hidden?: boolean;
  alwaysOnTop?: boolean;
}

/** A window of the program; what is sent before its page has connected waits for it. */
export interface ShellWindow<Theirs extends Calls<Theirs>> {
  send: Send<Theirs>;
  show(): Promise<void>;
  maximise(): Promise<void>;
  minimise(): Promise<void>;
  restore(): Promise<void>;
  /** Closes the window without asking. */
  close(): Promise<void>;
  closed: Promise<void>;
}

/** The operating system's side of a desktop program. */
export interface Shell {
  folders: { userData: string; documents: string; temporary: string };
  openWindow<Theirs extends DesktopWindowCalls & Calls<Theirs>, Ours extends DesktopHostCalls & Calls<Ours>>(
    options: WindowOptions<Ours>,
  ): Promise<ShellWindow<Theirs>>;
  /** Serves the files of a folder to the program's own pages below `prefix`. */
  serveFolder(prefix: string, folder: string): void;
  showBox(box: Box): Promise<BoxAnswer>;
  pickPath(picker: Picker): Promise<string | null>;
  openOutside(target: string): Promise<void>;
  /** What the program still has to do before it ends, however it comes to that; `quit` and `relaunch` wait for it. */
  beforeQuit(work: () => Promise<void>): void;
  relaunch(): Promise<never>;
  quit(code?: number): Promise<never>;
}
