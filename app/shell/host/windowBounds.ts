import { setTimeout as sleep } from 'node:timers/promises';
import type { CDPSession, Page, Protocol } from 'puppeteer-core';
import type { Size } from './screen';

/** Where the program's window lies on the screen. A new window, after a breakdown, takes the place of the old one. */
export class WindowBounds {
  #leastSize: Size;
  #page!: Page;
  #session!: CDPSession;
  #windowId!: number;
  #maximised = false;
  /** The height of the title bar that the system puts above the window, known once that was maximised. */
  #titleBar = 0;
  #settling?: NodeJS.Timeout;

  constructor(leastSize: Size) {
    this.#leastSize = leastSize;
  }

  async placeNew(page: Page, session: CDPSession) {
    this.#page = page;
    this.#session = session;
    ({ windowId: this.#windowId } = await session.send('Browser.getWindowForTarget'));
    await this.#place(this.#leastSize);
    if (this.#maximised) await this.#change({ windowState: 'maximized' });
  }

  /** Sees to it from now on that the window doesn't get too small. */
  async watch() {
    await this.#session.send('Page.enable');
    this.#session.on('Page.frameResized', () => {
      clearTimeout(this.#settling);
      this.#settling = setTimeout(() => void this.check().catch(() => {}), 200);
    });
  }

  /** Makes a window larger that has become too small, and tells the page whether it has a title bar. */
  async check() {
    const { windowState, width = 0, height = 0 } = await this.#read();
    this.#maximised = windowState === 'maximized';
    if (this.#maximised)
      this.#titleBar = Number(await this.#page.evaluate('screen.availHeight - innerHeight'));
    // What the page is made to do counts as a touch, and browsers let no page ask that nobody has touched.
    const mark = `document.documentElement.classList.toggle('has-title-bar', ${this.#titleBar > 0})`;
    await Promise.all(this.#page.frames().map((frame) => frame.evaluate(mark)));
    const least = this.#leastSize;
    if (windowState !== 'normal' || (width >= least.width && height >= least.height)) return;
    await this.#place({ width: Math.max(width, least.width), height: Math.max(height, least.height) });
  }

  isMinimised = async () => (await this.#read()).windowState === 'minimized';

  /** Minimises the window or brings it back, and waits for the window manager, which takes its time. */
  async fold(windowState: 'minimized' | 'normal') {
    await this.#change({ windowState });
    for (let tries = 0; tries < 50 && (await this.isMinimised()) !== (windowState === 'minimized'); tries++)
      await sleep(20);
  }

  async unfold() {
    if (await this.isMinimised()) await this.fold('normal');
  }

  async maximise() {
    await this.unfold();
    await this.#change({ windowState: 'maximized' });
  }

  async toggleMaximised() {
    const isMaximised = (await this.#read()).windowState === 'maximized';
    await this.#change({ windowState: isMaximised ? 'normal' : 'maximized' });
  }

  minimise = () => this.#change({ windowState: 'minimized' });

  /** Puts the window in the middle of the screen, no larger than that. */
  async #place(wanted: Size) {
    const [left, top, width, height] = (await this.#page.evaluate(
      '[screen.availLeft, screen.availTop, screen.availWidth, screen.availHeight]',
    )) as [number, number, number, number];
    const free = height - this.#titleBar;
    const own = { width: Math.min(wanted.width, width), height: Math.min(wanted.height, free) };
    await this.#change({
      left: left + ((width - own.width) >> 1),
      top: top + this.#titleBar + ((free - own.height) >> 1),
      ...own,
    });
  }

  async #read() {
    return (await this.#session.send('Browser.getWindowBounds', { windowId: this.#windowId })).bounds;
  }

  async #change(bounds: Protocol.Browser.Bounds) {
    await this.#session.send('Browser.setWindowBounds', { windowId: this.#windowId, bounds });
  }
}
