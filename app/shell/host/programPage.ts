import type { Browser, CDPSession, Dialog, Page, Target } from 'puppeteer-core';
import type { Frame, Opening } from './screen';
import { WindowBounds } from './windowBounds';

/** A window that no page has opened is the browser's own, such as its history, and would lead into the program. */
async function closeForeign(target: Target) {
  if (target.type() === 'page' && !target.opener()) await (await target.page())?.close();
}

/** The browser would ask the person, in its own name, whether the program may paste. */
async function letIn(session: CDPSession, { address, cookie }: Opening) {
  await session.send('Storage.setCookies', {
    cookies: [{ ...cookie, url: address, httpOnly: true, sameSite: 'Lax' }],
  });
  await session.send('Browser.grantPermissions', {
    origin: new URL(address).origin,
    permissions: ['clipboardReadWrite', 'clipboardSanitizedWrite'],
  });
}

/** The program's page in a browser's only window. Another browser can take it over. */
export class ProgramPage implements Frame {
  /** Once it has, there may be something to lose. */
  #hasLoaded = false;
  #isDone = false;
  #opening: Opening;
  #bounds: WindowBounds;
  #page!: Page;

  constructor(opening: Opening) {
    this.#opening = opening;
    this.#bounds = new WindowBounds(opening.leastSize);
  }

  /** Whether the window may close without a question. */
  get mayGo() {
    return this.#isDone || !this.#hasLoaded;
  }

  /** Shows the page in a browser that has just started. */
  async load(browser: Browser) {
    const window = await browser.waitForTarget((target) => target.type() === 'page');
    const page = (await window.page()) as Page;
    this.#page = page;
    const session = await page.createCDPSession();
    browser.on('targetcreated', closeForeign);

    // The browser may still be on its way to its first page.
    await page.waitForFunction('document.title', { polling: 50 });
    await this.#bounds.placeNew(page, session);
    await letIn(session, this.#opening);
    this.#listen(session);
    await session.send('Page.navigate', { url: this.#opening.address });
    await this.#bounds.watch();
  }

  #listen(session: CDPSession) {
    const page = this.#page;
    page.on('dialog', (dialog) => {
      if (dialog.type() === 'beforeunload') void this.#keepOpen(dialog).then(this.#opening.closing);
    });
    page.on('load', () => void this.#settle(session).catch(() => {}));
    page.on('error', () => void page.reload().catch(() => {}));
    page.once('close', () => this.mayGo && this.#opening.closed());
  }

  /** The page is the only one in its window, which asks before it closes. */
  async #settle(session: CDPSession) {
    await session.send('Page.resetNavigationHistory');
    await this.#bounds.check();
    this.#hasLoaded = true;
  }

  async #keepOpen(dialog: Dialog) {
    const wasMinimised = await this.#bounds.isMinimised();
    // A window that is still minimised when the question goes stays dark,
    await this.#bounds.unfold();
    await dialog.dismiss();
    // and gets the keyboard only when it comes up again after that.
    if (wasMinimised) await this.#bounds.fold('minimized');
    await this.show();
  }

  show = async () => {
    await this.#bounds.unfold();
    await this.#page.bringToFront();
    return '';
  };

  close = () => {
    this.#isDone = true;
    return this.#page.close();
  };

  maximise = () => this.#bounds.maximise();
  toggleMaximised = () => this.#bounds.toggleMaximised();
  minimise = () => this.#bounds.minimise();

  /** The window is still there, and its page can be loaded again. */
  pageLeft = () => {};
}
