import { setTimeout as sleep } from 'node:timers/promises';
import type { Browser, CDPSession, Dialog, Page, Target } from 'puppeteer-core';
import type { Frame, Opening, Screen, Size } from './screen';
import { startBrowser } from './startBrowser';

/** A window that no page has opened is the browser's own, such as its history, and would lead into the program. */
async function closeForeign(target: Target) {
  if (target.type() === 'page' && !target.opener()) await (await target.page())?.close();
}

/** The window of an installed browser without its address bar, steered over its debugging pipe. */
export function browserWindow(userData: string, developerTools: boolean): Screen {
  let started: Promise<Browser> | undefined;
  let ending = false;

  async function open({ address, cookie, leastSize, closing, closed }: Opening): Promise<Frame> {
    let page: Page;
    let session: CDPSession;
    let windowId: number;
    let maximised = false;
    /** The height of the title bar that the system puts above the window, known once that was maximised. */
    let titleBar = 0;
    const bounds = async () => (await session.send('Browser.getWindowBounds', { windowId })).bounds;
    type Bounds = Awaited<ReturnType<typeof bounds>>;
    const change = async (wanted: Bounds) => {
      await session.send('Browser.setWindowBounds', { windowId, bounds: wanted });
    };

    /** Puts the window in the middle of the screen, no larger than that. */
    async function place(wanted: Size) {
      const [left, top, width, height] = (await page.evaluate(
        '[screen.availLeft, screen.availTop, screen.availWidth, screen.availHeight]',
      )) as [number, number, number, number];
      const free = height - titleBar;
      const own = { width: Math.min(wanted.width, width), height: Math.min(wanted.height, free) };
      await change({
        left: left + ((width - own.width) >> 1),
        top: top + titleBar + ((free - own.height) >> 1),
        ...own,
      });
    }

    async function resized() {
      const { windowState, width = 0, height = 0 } = await bounds();
      maximised = windowState === 'maximized';
      if (maximised) titleBar = Number(await page.evaluate('screen.availHeight - innerHeight'));
      // What the page is made to do counts as a touch, and browsers let no page ask that nobody has touched.
      const mark = `document.documentElement.classList.toggle('has-title-bar', ${titleBar > 0})`;
      await Promise.all(page.frames().map((frame) => frame.evaluate(mark)));
      if (windowState !== 'normal' || (width >= leastSize.width && height >= leastSize.height)) return;
      await place({ width: Math.max(width, leastSize.width), height: Math.max(height, leastSize.height) });
    }

    let settling: NodeJS.Timeout | undefined;
    /** Whether the window may close. Once its page has loaded, that asks before. */
    let mayGo = true;
    /** Those in a row that came soon after the start. */
    let breakdowns = 0;
    async function load() {
      mayGo = true;
      started = startBrowser(userData, developerTools);
      const browser = await started;
      const [first] = await browser.pages();
      if (!first) throw new Error('The browser has started without a window.');
      page = first;
      browser.on('targetcreated', closeForeign);
      session = await page.createCDPSession();
      ({ windowId } = await session.send('Browser.getWindowForTarget'));
      page.on('dialog', (dialog) => {
        if (dialog.type() === 'beforeunload') void keepOpen(dialog).then(closing);
      });
      page.on('load', () => void settle().catch(() => {}));
      comeBackAfterCrash(browser);

      // The browser may still be on its way to its first page.
      await page.waitForFunction('document.title', { polling: 50 });
      await place(leastSize);
      if (maximised) await change({ windowState: 'maximized' });
      await session.send('Storage.setCookies', {
        cookies: [{ ...cookie, url: address, httpOnly: true, sameSite: 'Lax' }],
      });
      // The browser would ask the person, in its own name, whether the program may paste.
      await session.send('Browser.grantPermissions', {
        origin: new URL(address).origin,
        permissions: ['clipboardReadWrite', 'clipboardSanitizedWrite'],
      });
      await session.send('Page.navigate', { url: address });

      await session.send('Page.enable');
      session.on('Page.frameResized', () => {
        clearTimeout(settling);
        settling = setTimeout(() => void resized().catch(() => {}), 200);
      });
    }

    /** The page is the only one in its window, which asks before it closes. */
    async function settle() {
      await session.send('Page.resetNavigationHistory');
      await resized();
      mayGo = false;
    }

    async function keepOpen(dialog: Dialog) {
      const wasMinimised = await isMinimised();
      // A window that is still minimised when the question goes stays dark,
      await unfold();
      await dialog.dismiss();
      // and gets the keyboard only when it comes up again after that.
      if (wasMinimised) await fold('minimized');
      await unfold();
      await page.bringToFront();
    }

    /** The program has all that is open still when its browser breaks down. One that never lasts is given up. */
    function comeBackAfterCrash(running: Browser) {
      const began = performance.now();
      page.once('close', () => mayGo && closed());
      page.on('error', () => void page.reload().catch(() => {}));
      running.process()?.once('exit', (code) => {
        if (ending) return;
        breakdowns = performance.now() - began < 10_000 ? breakdowns + 1 : 0;
        if ((mayGo && code === 0) || breakdowns === 3) closed();
        else load().catch(closed);
      });
    }

    try {
      await load();
    } catch (error) {
      await sleep(500);
      if ((await started)?.connected) throw error;
      // The person has closed the window already.
      closed();
      return await new Promise(() => {});
    }

    const isMinimised = async () => (await bounds()).windowState === 'minimized';

    async function fold(windowState: 'minimized' | 'normal') {
      await change({ windowState });
      // The window manager takes its time.
      for (let tries = 0; tries < 50 && (await isMinimised()) !== (windowState === 'minimized'); tries++)
        await sleep(20);
    }

    async function unfold() {
      if (await isMinimised()) await fold('normal');
    }

    return {
      async show() {
        await unfold();
        await page.bringToFront();
      },
      async maximise() {
        await unfold();
        await change({ windowState: 'maximized' });
      },
      async toggleMaximised() {
        const isMaximised = (await bounds()).windowState === 'maximized';
        await change({ windowState: isMaximised ? 'normal' : 'maximized' });
      },
      minimise: () => change({ windowState: 'minimized' }),
      close() {
        mayGo = true;
        return page.close();
      },
      // The window is still there, and its page can be loaded again.
      pageLeft() {},
    };
  }

  async function end() {
    ending = true;
    await (await started)?.close();
  }

  return { open, end };
}
