import { afterEach } from 'vitest';
import { shownPages } from './workbench';

/** What a person would see first: where the keyboard is, what lies over the window, and the latest result. */
const seen = `({
  keyboard: document.activeElement?.outerHTML.slice(0, 300),
  open: [...document.querySelectorAll('dialog[open], :popover-open')].map((box) => box.textContent.slice(0, 300)),
  notices: document.querySelector('#notices')?.textContent.slice(-300),
  busy: document.querySelectorAll('.busy-spinner, #busy.shown').length,
  latest: document.querySelector('.outputGroup:last-of-type')?.textContent.slice(-500),
})`;

// A test that has waited in vain doesn't tell for what. The window often does.
afterEach(async ({ task }) => {
  if (task.result?.state !== 'fail') return;
  for (const page of shownPages) console.log(`"${task.name}" ended at:`, await page.evaluate(seen));
});
