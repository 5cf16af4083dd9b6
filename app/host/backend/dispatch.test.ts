import { setImmediate } from 'node:timers/promises';
import { expect, test } from 'vitest';
import { memoryDataset } from '../datasets/registry';
import { fakeWindow } from '../fakeWindow';
import { dispatcher } from './dispatch';
import type { BackendMessage } from './session';

/** What the window and the other parts hear of one backend message. */
async function hears(...messages: BackendMessage[]) {
  const { window, told } = fakeWindow({ showBox: { button: 'OK', checked: false } });
  const note =
    (name: string) =>
    (...heard: unknown[]) =>
      void told.push([name, ...heard]);
  const opening = {
    begin: note('begin'),
    register: note('register'),
    chooseWorksheet: async () => note('chooseWorksheet')(),
    fail: async () => note('fail')(),
  };
  const loaded = new Map(['sales', 'costs', 'kept'].map((name) => [name, memoryDataset(name)]));
  const dispatch = dispatcher({
    window,
    loaded,
    opening,
    log: note('log'),
    sessionReady: note('sessionReady'),
  });
  for (const message of messages) dispatch(message);
  await setImmediate();
  return told;
}

const page = { message: { name: 'sales', cols: [], fromidx: 1, rowcount: 0 } };
const item = { type: 'text', parent_id: 'g', message: 'hello' };
const columns = { type: 'rccolprop', name: 'sales', cols: [] };
const error = { kind: 'error', title: 'Oh', message: 'no', buttons: ['OK'] };

test.each<[string, BackendMessage, unknown[]]>([
  [
    'a refreshed page is a page whatever its type',
    { type: 'syntax', refresh: true, message: page },
    [['showDataPage', page]],
  ],
  ['a page may come by itself', { ...page, df: [] }, [['showDataPage', { ...page, df: [] }]]],
  [
    'columns are registered first',
    columns,
    [
      ['register', columns],
      ['showColumns', columns],
    ],
  ],
  [
    'R text goes to the code cell, not to the output',
    { ...item, type: 'syntax' },
    [
      ['begin', 'g'],
      ['showSyntax', { ...item, type: 'syntax' }],
    ],
  ],
  ['an unknown type with a result group is output', item, [['showOutput', item]]],
  ['without one it is logged', { type: 'text', message: 'hello' }, [['log', 'hello', 'onmessage']]],
  [
    'a type is never looked up outside the table',
    { type: 'constructor', message: 'x' },
    [['log', 'x', 'onmessage']],
  ],
  [
    'a box waits for no busy layer',
    { type: 'error_dialog', message: 'Oh', error: 'no' },
    [['hideBusy'], ['showBox', error]],
  ],
  [
    'a control is filled',
    { type: 'modalUpdate', element_id: 'x', content: [1] },
    [['controlFilled', { type: 'modalUpdate', element_id: 'x', content: [1] }]],
  ],
  ['a fill without a control is dropped', { type: 'modalUpdate', content: -1 }, []],
])('%s', async (_, message, told) => expect(await hears(message)).toEqual(told));

test('lost datasets are told of once, and their own tabs go', async () => {
  const lost = {
    type: 'modalUpdate',
    element_id: 'isDSnull',
    content: ['sales', 'of a session before', 'costs'],
  };
  const message = "The datasets 'sales', 'costs' are NULL and will be removed from the datagrid.";
  expect(await hears(lost, lost, { ...lost, content: [] })).toEqual([
    ['hideBusy'],
    ['showBox', { kind: 'info', message, buttons: ['OK'] }],
    ['closeDatasetTab', { datasetName: 'sales' }],
    ['closeDatasetTab', { datasetName: 'costs' }],
  ]);
});
