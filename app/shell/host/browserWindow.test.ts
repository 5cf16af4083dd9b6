import { once } from 'node:events';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { type Browser, launch } from 'puppeteer-core';
import { afterAll, expect, test, vi } from 'vitest';
import { findBrowser } from './browser';
import { browserWindow } from './browserWindow';

const browsers: Browser[] = [];
vi.mock('./startBrowser', () => ({
  async startBrowser() {
    const browser = await launch({
      executablePath: findBrowser(),
      pipe: true,
      ignoreDefaultArgs: ['about:blank'],
      args: ['data:text/html,<title>Test</title>', ...(process.getuid?.() === 0 ? ['--no-sandbox'] : [])],
    });
    browsers.push(browser);
    return browser;
  },
}));

const pages = createServer((_, response) => {
  response.setHeader('Content-Type', 'text/html').end('<title>Program</title>');
}).listen(0, '127.0.0.1');
await once(pages, 'listening');
afterAll(async () => {
  await Promise.all(browsers.map((browser) => browser.close()));
  pages.close();
});

test('what is open outlives a browser that breaks down, also when its next window is closed while it loads', async () => {
  const address = `http://127.0.0.1:${(pages.address() as AddressInfo).port}/`;
  const closed = vi.fn();
  const frame = await browserWindow('', false).open({
    name: 'Test',
    address,
    cookie: { name: 'key', value: 'value', path: '/' },
    openAddress: address,
    leastSize: { width: 600, height: 400 },
    closing() {},
    closed,
  });
  const shown = async (place: number) => (await browsers[place]?.pages())?.[0]?.title();
  await expect.poll(() => shown(0)).toBe('Program');
  await new Promise((settled) => setTimeout(settled, 500));

  browsers[0]?.process()?.kill('SIGKILL');
  await vi.waitUntil(() => browsers[1], 20_000);
  await browsers[1]?.close();
  await expect.poll(() => shown(2)).toBe('Program');
  expect(closed).not.toBeCalled();

  await frame.close();
  await expect.poll(() => closed.mock.calls.length).toBeGreaterThan(0);
  expect(browsers).toHaveLength(3);
});
