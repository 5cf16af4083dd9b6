// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';

vi.stubGlobal(
  'ResizeObserver',
  class {
    observe() {}
    unobserve() {}
  },
);
const { showDialog } = await import('./dialogs');

/** A page whose parts lie side by side, each between the numbers of its `at`. */
function lay(markup: string) {
  document.body.innerHTML = markup;
  for (const part of document.querySelectorAll<HTMLElement>('[data-at]')) {
    const [left = 0, right = 0] = `${part.dataset.at}`.split('-').map(Number);
    part.getBoundingClientRect = () => new DOMRect(left, 0, right - left, 10);
  }
}
const find = (selector: string) => document.querySelector<HTMLElement>(selector) as HTMLElement;

test('what a dialog lies over gets neither keys nor the rest of a double click', () => {
  lay(`<div id="table"><p data-at="0-50"><button>Tab</button></p></div>
    <div id="output"><p class="tab-bar"><button id="near" data-at="52-58"></button><button id="far" data-at="90-96"></button></p></div>
    <dialog data-at="0-60"></dialog>`);
  const [tab, dialog] = [find('#table button'), find('dialog') as HTMLDialogElement];
  let pressed = 0;
  tab.addEventListener('click', () => pressed++);
  const click = (detail: number) => tab.dispatchEvent(new MouseEvent('click', { bubbles: true, detail }));
  const dead = () => ['#table > p', '#near', '#far'].map((part) => find(part).inert);

  showDialog(dialog);
  expect(dead()).toEqual([true, true, false]);
  dialog.dispatchEvent(new Event('beforetoggle'));
  expect(dead()).toEqual([false, false, false]);
  click(2);
  expect(pressed).toBe(0);
  click(1);
  click(2);
  expect(pressed).toBe(2);
});
