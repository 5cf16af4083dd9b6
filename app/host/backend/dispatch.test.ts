import { setImmediate } from 'node:timers/promises';
import { expect, test } from 'vitest';
import { fakeWindow } from '../fakeWindow';
import { dispatcher } from './dispatch';
import type { BackendMessage } from './session';

/** What the window and the other parts hear of one backend message. */
async function hears(message: BackendMessage) {
  const { window, told } = fakeWindow({ showBox: { button: 'OK', checked: false } });
  const note =
    (name: string) =>
    (...heard: unknown[]) =>
      void told.push([name, ...heard]);
  const dispatch = dispatcher({
    window,
    show: (...about) => void told.push(about),
    datasets: { describe: note('describe'), update: async (states) => note('update')(states) },
    log: note('log'),
    sessionReady: note('sessionReady'),
  });
  dispatch(message);
  await setImmediate();
  return told;
}

const item = { type: 'text', parent_id: 'g', message: 'hello' };
const columns = { type: 'rccolprop', name: 'sales', cols: [] };
const error = { kind: 'error', title: 'Oh', message: 'no', buttons: ['OK'] };

test.each<[string, BackendMessage, unknown[]]>([
  ['the rows that somebody asked for are nobody else’s', { refresh: true, id: 1, message: {} }, []],
  ['columns go to the datasets', columns, [['describe', columns]]],
  ['so does the end of a run', { type: 'processing_done', id: 1, datasets: [] }, [['update', []]]],
  [
    'R text goes to the code cell, not to the output',
    { ...item, type: 'syntax' },
    [['showSyntax', { ...item, type: 'syntax' }]],
  ],
  ['an unknown type with a result group is output', item, [['showOutput', item]]],
  ['without one it is logged', { type: 'text', message: 'hello' }, [['log', 'hello', 'onmessage']]],
  [
    'a type is never looked up outside the table',
    { type: 'constructor', message: 'x' },
    [['log', 'x', 'onmessage']],
  ],
  ['a complaint becomes a box', { type: 'error_dialog', message: 'Oh', error: 'no' }, [['showBox', error]]],
])('%s', async (_, message, told) => expect(await hears(message)).toEqual(told));
