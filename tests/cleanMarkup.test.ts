import { build } from 'esbuild';
import { type Browser, launch, type Page } from 'puppeteer-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { findBrowser } from '../app/shell/host/browser';

let browser: Browser;
let page: Page;

// A cleaner is only as good as the parser behind it, so it is tried in the browser that it is for.
beforeAll(async () => {
  const { outputFiles } = await build({
    stdin: {
      contents:
        "import { cleanMarkup } from './app/window/markup/clean'; globalThis.cleanMarkup = cleanMarkup;",
      resolveDir: '.',
    },
    bundle: true,
    write: false,
  });
  browser = await launch({ executablePath: findBrowser(), args: ['--no-sandbox'] });
  page = await browser.newPage();
  await page.setContent('<p id="outside">outside</p><div id="place"></div>');
  await page.addScriptTag({ content: outputFiles[0]?.text });
});
afterAll(() => browser.close());

const clean = (markup: string) =>
  page.evaluate(`
  place.replaceChildren(cleanMarkup(${JSON.stringify(markup)}));
  place.innerHTML
`);

test.each([
  '<table class="table lightable-classic" style="font-size: 12px; margin-left: auto;"><caption>Cars</caption><tbody><tr><td colspan="2" style="text-align: right;">21.0</td></tr></tbody></table>',
  '<svg viewBox="0 0 9 9"><g fill="#fff"><text x="1" y="2" style="fill: red;">a</text></g></svg>',
  '<math><mfrac><mi>a</mi><mn>2</mn></mfrac></math>',
  '<a href="https://example.org/">a</a>',
  '<img src="data:image/png;base64,AAAA" alt="">',
])('%s stays as it is', async (markup) => expect(await clean(markup)).toBe(markup));

test.each([
  ['<script>alert(1)</script>a', 'a'],
  ['<b onclick="alert(1)">a</b>', '<b>a</b>'],
  ['<a href="java\tscript:alert(1)">a</a>', '<a>a</a>'],
  ['<a href="next.html">a</a>', '<a>a</a>'],
  ['<svg><a xlink:href="javascript:alert(1)"><text>a</text></a></svg>', '<svg><a><text>a</text></a></svg>'],
  ['<svg><use href="https://example.org/a.svg#b"></use></svg>', '<svg></svg>'],
  ['<form action="https://example.org/"><input name="a"></form>', '<input name="given-a">'],
  ['<iframe src="https://example.org/"></iframe><object data="a"></object>', ''],
  ['<img src="https://example.org/a.png" srcset="//example.org/b.png 2x">', '<img>'],
  ['<img src="x" onerror="alert(1)">', '<img>'],
  ['<p popover>a</p>', '<p>a</p>'],
  [
    '<a href="#note" id="main">a</a><p id="note">b</p>',
    '<a href="#given-note" id="given-main">a</a><p id="given-note">b</p>',
  ],
  [
    '<svg><clipPath id="c"></clipPath><g clip-path="url(#c)" style="mask: url(#c)"></g></svg>',
    '<svg><clipPath id="given-c"></clipPath><g clip-path="url(#given-c)" style="mask: url(&quot;#given-c&quot;);"></g></svg>',
  ],
  ['<p id="given-note">b</p>', '<p id="given-note">b</p>'],
  ['<p style="color: red; background-image: url(//example.org/a)">a</p>', '<p style="color: red;">a</p>'],
])('%s becomes %s', async (markup, cleaned) => expect(await clean(markup)).toBe(cleaned));

test('a style cannot end early when its markup is read again', async () => {
  const again = await clean('<style>p { content: "\\3c/style>\\3cp id=hidden>" }</style>');
  expect(await clean(`${again}`)).not.toContain('<p');
});

test.each([
  'p { color: red }',
  '@media all { #inside { color: red } }',
  '} p { color: red } { ',
  '@import url("data:text/css,p{color:red}");',
])('the style %j colours nothing outside', async (css) => {
  await clean(`<style>${css}</style><p id="inside">a</p>`);
  const colour = (id: string) => page.evaluate(`getComputedStyle(document.getElementById('${id}')).color`);
  expect(await colour('outside')).toBe('rgb(0, 0, 0)');
  if (/^p|inside/.test(css)) expect(await colour('given-inside')).toBe('rgb(255, 0, 0)');
});
