// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import type { baseElement, DialogConfig } from './control';
import { inputSpinner } from './numberBox';
import { radioButton } from './radioButton';
import { input } from './textBox';
import { checkbox } from './ticks';

test('what depends on a tick can be used, and must be filled in, only while that can be and is ticked', () => {
  const config: DialogConfig = { id: 'd', label: '' };
  const number = new inputSpinner(config, { no: 'number', value: 3 });
  const name = new input(config, { no: 'name', value: 'a' });
  const inner = new checkbox(config, { no: 'inner', dependant_objects: ['name', 'number'], required: true });
  const pick = (increment: string, dependant_objects: string[]) =>
    new radioButton(config, { no: 'group', increment, value: increment, dependant_objects });
  const [on, off] = [pick('on', ['inner']), pick('off', [])];
  const all: baseElement[] = [number, name, inner, on, off];
  document.body.innerHTML = all.map((control) => control.content).join('');
  for (const control of all) control.placed();
  for (const control of all) control.opened();
  const usable = () =>
    all
      .filter((control) => control.isUsable)
      .map(({ id }) => id.slice(2))
      .join(' ');

  expect(usable()).toBe('group_on group_off');
  on.replay({ state: true });
  inner.replay(true);
  expect(usable()).toBe('number name inner group_on group_off');
  expect([name.getVal(), number.getVal()]).toEqual(['', '3']);
  const refuses = () => !!(inner as unknown as { refusal(): unknown }).refusal();
  expect(refuses()).toBe(true);
  name.replay('b');
  expect(refuses()).toBe(false);
  number.replay('');
  expect(refuses()).toBe(true);
  off.replay({ state: true });
  expect(usable()).toBe('group_on group_off');
});
