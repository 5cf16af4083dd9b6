// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { showDialog } from './dialogs';

test('what a dialog lies over gets neither keys nor the rest of a double click', () => {
  document.body.innerHTML = '<div id="grid"><button>Tab</button></div><dialog></dialog>';
  const [grid, tab, dialog] = ['#grid', 'button', 'dialog'].map((one) => document.querySelector(one));
  let pressed = 0;
  tab?.addEventListener('click', () => pressed++);
  const click = (detail: number) => tab?.dispatchEvent(new MouseEvent('click', { bubbles: true, detail }));

  showDialog(dialog as HTMLDialogElement);
  expect((grid as HTMLElement).inert).toBe(true);
  dialog?.dispatchEvent(new Event('beforetoggle'));
  expect((grid as HTMLElement).inert).toBe(false);
  click(2);
  expect(pressed).toBe(0);
  click(1);
  click(2);
  expect(pressed).toBe(2);
});
