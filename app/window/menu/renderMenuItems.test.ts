import { expect, test, vi } from 'vitest';
import type { Entry } from '../../shared/menu';
import { renderMenuItems } from './renderMenuItems';

const known: Record<string, Entry> = {
  './sort': { name: 'Sort', icon: 'ti-sort', modal: 'sort' },
  './split': { name: 'Split', icon: 'ti-cut', onclick: 'r_before_modal("split")', modal_id: 'split' },
};

const entryOf = (path: string) => {
  const found = known[path];
  if (!found) throw new Error(`No dialog at ${path}`);
  return found;
};

test('a chapter shows its entries in order, without the dialogs that cannot be found', () => {
  const said = vi.spyOn(console, 'warn').mockImplementation(() => undefined);
  const save = { name: 'Save', icon: 'ti-disk', onclick: 'saveDataset()' };
  const items = renderMenuItems(
    [
      { tab: 'file', name: 'File', buttons: [save, './gone', './sort'] },
      {
        tab: 'data',
        icon: 'ti-table',
        buttons: [
          { name: 'Rows', icon: 'ti-rows', children: ['./split', './gone', './sort'] },
          { name: 'Lost', icon: 'ti-x', children: ['./gone'] },
        ],
      },
      { tab: 'empty', name: 'Empty' },
    ],
    entryOf,
  );
  expect(items).toEqual([
    {
      tab: 'file',
      name: 'File',
      buttons: [
        { key: 'Save', ...save },
        { key: './sort', ...known['./sort'] },
      ],
    },
    {
      tab: 'data',
      icon: 'ti-table',
      buttons: [
        { key: 'Rows', name: 'Rows', icon: 'ti-rows', children: [known['./split'], known['./sort']] },
        { key: 'Lost', name: 'Lost', icon: 'ti-x', children: [] },
      ],
    },
    { tab: 'empty', name: 'Empty', buttons: [] },
  ]);
  expect(said.mock.calls.map(([text]) => text)).toEqual(
    Array(3).fill('Dialog not found (skipping the dialog) : ./gone'),
  );
});
