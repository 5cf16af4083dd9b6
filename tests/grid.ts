import type { Page } from 'puppeteer-core';

/** What a person does with the cells of the grid; rows count from 0, and columns from 1. */
export function gridOf(page: Page) {
  const selector = (pane: string, row: number, column: number) =>
    `#${pane} .slick-row[data-row="${row}"] .slick-cell.l${column}`;
  const cell = (...place: Parameters<typeof selector>) => page.locator(selector(...place));

  return {
    cell,

    async type(pane: string, row: number, column: number, text: string) {
      await cell(pane, row, column).click();
      await page.keyboard.type(text);
      await page.keyboard.press('Enter');
    },

    /** Waits until a cell shows a text. */
    shows: (pane: string, row: number, column: number, text: string) =>
      page.waitForFunction(
        (found, wanted) => document.querySelector(found)?.textContent === wanted,
        {},
        selector(pane, row, column),
        text,
      ),

    /** Waits until nothing lies over the grid. */
    idle: () => page.waitForFunction("!document.querySelector('dialog[open], #busy.shown')"),
  };
}
