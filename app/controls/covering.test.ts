// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { coverGrid } from './covering';

test('what a dialog lies over gets neither keys nor the rest of a double click, and then the keyboard again', () => {
  document.body.innerHTML = '<div id="grid"><button>Tab</button></div><div id="dialog"><input></div>';
  const [grid, tab, dialog] = ['#grid', 'button', '#dialog'].map(
    (one) => document.querySelector(one) as HTMLElement,
  );
  if (!grid || !tab || !dialog) throw new Error();
  let pressed = 0;
  tab.addEventListener('click', () => pressed++);
  const click = (detail: number) => tab.dispatchEvent(new MouseEvent('click', { bubbles: true, detail }));

  coverGrid(dialog);
  tab.focus();
  dialog.dispatchEvent(new Event('show.bs.modal'));
  expect(grid.inert).toBe(true);
  dialog.querySelector('input')?.focus();
  dialog.dispatchEvent(new Event('hidden.bs.modal'));
  expect([grid.inert, document.activeElement]).toEqual([false, tab]);
  click(2);
  expect(pressed).toBe(0);
  click(1);
  click(2);
  expect(pressed).toBe(2);
});
