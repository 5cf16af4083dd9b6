/** Where windows appear: on the display of this machine, or in a browser that the person opens. */
export interface Screen {
  open(opening: Opening): Promise<Frame>;
  /** Takes away whatever is still open. */
  end(): Promise<void>;
}

export interface Opening {
  /** The program's name. */
  name: string;
  /** The page's address. `cookie` lets a browser in; `openAddress` holds the key and does the same. */
  address: string;
  cookie: { name: string; value: string; path: string };
  openAddress: string;
  size: { width: number; height: number; minWidth: number; minHeight: number };
  hidden: boolean;
  /** The person closes the window by the system's means; it stays for now. */
  closing(): void;
  closed(): void;
}

/** What a window can do on the screen. Where the page is a tab of the person's own browser, that is only `close`. */
export interface Frame {
  /** Brings the window to the front, also when it was minimised. */
  show(): Promise<void>;
  maximise(): Promise<void>;
  /** Maximises the window, or restores it when it is maximised. */
  toggleMaximised(): Promise<void>;
  minimise(): Promise<void>;
  restore(): Promise<void>;
  /** Closes the window without asking. */
  close(): Promise<void>;
  /** The line to the page was lost, and the page has not come back. */
  pageLeft(): void;
}
