import type { Cookie } from './door';

/** Where the window appears: on the display of this machine, or in a browser that the person opens. */
export interface Screen {
  open(opening: Opening): Promise<Frame>;
  /** Takes away whatever is still open. */
  end(): Promise<void>;
}

export interface Size {
  width: number;
  height: number;
}

export interface Opening {
  /** The program's name. */
  name: string;
  /** The page's address. `cookie` lets a browser in; `openAddress` holds the key and does the same. */
  address: string;
  cookie: Cookie;
  openAddress: string;
  leastSize: Size;
  /** The person closes the window by the system's means; it stays for now. */
  closing(): void;
  closed(): void;
}

/** What the window can do on the screen. Where the page is a tab of the person's own browser, that is only `close`. */
export interface Frame {
  /** Brings the window to the front, also when it was minimised; gives its address where the person has to open it. */
  show(): Promise<string>;
  maximise(): Promise<void>;
  /** Maximises the window, or restores it when it is maximised. */
  toggleMaximised(): Promise<void>;
  minimise(): Promise<void>;
  /** Closes the window without asking. */
  close(): Promise<void>;
  /** The line to the page was lost, and the page has not come back. */
  pageLeft(): void;
}
