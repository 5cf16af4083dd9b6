// @vitest-environment happy-dom
import { beforeAll, expect, test } from 'vitest';
import { keepPage } from './keep';

beforeAll(() => {
  keepPage();
  document.body.innerHTML = '<input /><input type="file" /><p></p>';
});

/** Whether the browser may do with an event what it does by itself. */
function passes(event: Event, at = 'p') {
  return document.querySelector(at)?.dispatchEvent(event);
}

test.each([
  'F1 F5 F7 F12 Shift+Escape BrowserBack BrowserRefresh',
  'Ctrl+r Ctrl+f Ctrl+p Ctrl+h Ctrl+u Ctrl+Shift+C Ctrl+Shift+Delete Ctrl++ Alt+ArrowLeft Alt+f',
])('the keys %s do nothing of the browser', (keys) => {
  expect(keys.split(' ').filter((name) => passes(press(name)))).toEqual([]);
});

test.each([
  'a A € Shift+? Dead Enter Tab Escape Shift+ArrowLeft Shift+Insert Shift+F10',
  'Ctrl+c Ctrl+v Ctrl+z Ctrl+Shift+Z Ctrl+Shift+End Ctrl+Backspace Alt+F4',
])('the keys %s work as in any program', (keys) => {
  expect(keys.split(' ').filter((name) => !passes(press(name)))).toEqual([]);
});

function press(name: string) {
  const [, held = '', key = ''] = /^((?:\w+\+)*)(.+)$/.exec(name) ?? [];
  const [ctrlKey, altKey, shiftKey] = ['Ctrl', 'Alt', 'Shift'].map((one) => held.includes(one));
  const event = new KeyboardEvent('keydown', {
    ...{ key, ctrlKey, altKey, shiftKey },
    ...{ bubbles: true, cancelable: true },
  });
  // This page takes Alt for AltGr.
  event.getModifierState = () => false;
  return event;
}

test.each([
  ['files', 'Files', [false, false, true]],
  ['text', 'text/plain', [false, true, false]],
])('%s can be dropped where the page has a use for it', (_, kind, taken) => {
  const drop = () =>
    Object.assign(new Event('drop', { bubbles: true, cancelable: true }), {
      dataTransfer: { types: [kind] },
    });
  expect(['p', 'input', '[type=file]'].map((place) => passes(drop(), place))).toEqual(taken);
});

test.each([
  ['the button that goes back', 'mouseup', { button: 3 }, false, false],
  ['the pressed wheel, which pastes', 'mouseup', { button: 1 }, false, true],
  ['the right button', 'contextmenu', { button: 2 }, false, false],
  ['the left button', 'mouseup', { button: 0 }, true, true],
])('%s reaches the browser in text fields at most', (_, type, details, elsewhere, inField) => {
  const event = () => new MouseEvent(type, { ...details, bubbles: true, cancelable: true });
  expect([passes(event()), passes(event(), 'input')]).toEqual([elsewhere, inField]);
});
