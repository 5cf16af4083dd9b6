import { expect, test } from 'vitest';
import type { Chapter } from '../../shared/menu';
import type { MarketMenu } from './markets';
import { migrate, withoutPlace } from './migration';
import { makeShelves } from './shelves';
import { addMenuItem, moveMenuItem, removeMenuItem } from './storedMenu';

/** Writes menus as "chapter: button (child child) button", one chapter a line. */
const menu = (...lines: string[]): Chapter[] =>
  lines.map((line) => {
    const [tab = '', row = ''] = line.split(/:\s*/);
    const buttons = [...row.matchAll(/(\S+) \((.*?)\)|\S+/g)].map(([whole, name, children]) =>
      name === undefined ? whole : { name, icon: '', children: (children ?? '').split(' ').filter(Boolean) },
    );
    return { tab, name: tab.toUpperCase(), buttons };
  });

const market = (folder: string, ...lines: string[]): MarketMenu => ({
  market: { name: folder, path: `${folder}/dialogs.json`, provider: 'file' },
  folder,
  menu: menu(...lines),
});
const away: MarketMenu = { ...market('/usb'), menu: undefined };

test.each<[what: string, old: Chapter[], own: Chapter[], markets: MarketMenu[], now: Chapter[]]>([
  [
    'an installed dialog is carried over, one that was only offered is not',
    menu('file:', 'a: ./x /m/one', 'tools:'),
    menu('file:', 'new: ./z', 'a: ./x ./y', 'tools:'),
    [market('/m', 'a: /m/one /m/two')],
    menu('file:', 'new: ./z', 'a: ./x ./y /m/one', 'tools:'),
  ],
  [
    'the menu of this version takes the place of what was hidden, moved or gone',
    menu('file:', 'a: ./gone ./y', 'tools:'),
    menu('file:', 'a: ./x ./y', 'tools:'),
    [],
    menu('file:', 'a: ./x ./y', 'tools:'),
  ],
  [
    'a chapter that this version dropped comes back once, before the last, with all it had',
    menu('six: ./x /m/one', 'seven: ./y', 'tools:'),
    menu('file:', 'tools:'),
    [market('/m', 'six: /m/one'), market('/n', 'six:', 'seven:')],
    menu('file:', 'six: ./x /m/one', 'seven: ./y', 'tools:'),
  ],
  [
    'a market that cannot be read keeps its dialogs; one that lists a dialog no more loses it',
    menu('a: /usb/one /m/one /usbstick/two', 'tools:'),
    menu('a: ./x', 'tools:'),
    [away, market('/m', 'a:')],
    menu('a: ./x /usb/one', 'tools:'),
  ],
  ['the first start has this menu', [], menu('a: ./x'), [market('/m', 'a: /m/one')], menu('a: ./x')],
])('at the start, %s', (_, old, own, markets, now) => expect(migrate(old, own, markets)).toEqual(now));

test('dialogs in chapters that the menu lacks are told, empty chapters are not', () => {
  const markets = [market('/m', 'a: /m/x', 'b: /m/one /m/two', 'c:'), away];
  expect(withoutPlace(menu('a:'), markets)).toEqual(["'/m/one,/m/two' cannot be installed under 'b'"]);
});

const before = menu('a: ./x group (./y ./z) ./w', 'tools: ./t');
test.each<[what: string, now: Chapter[], expected: Chapter[]]>([
  [
    'a dialog is added at the end',
    addMenuItem(before, './n', { tab: 'q', name: 'A' }),
    menu('a: ./x group (./y ./z) ./w ./n', 'tools: ./t'),
  ],
  ['a dialog is added once', addMenuItem(before, './z', { tab: 'a', name: 'A' }), before],
  [
    'a chapter is made for a dialog that brings its own',
    addMenuItem(before, './n', { tab: 'b', name: 'B' }),
    menu('a: ./x group (./y ./z) ./w', 'b: ./n', 'tools: ./t'),
  ],
  [
    'a dialog leaves its group',
    removeMenuItem(removeMenuItem(before, './y'), './z'),
    menu('a: ./x group () ./w', 'tools: ./t'),
  ],
  [
    'the first button moves before the third',
    moveMenuItem(before, 'a', './x', './w'),
    menu('a: group (./y ./z) ./x ./w', 'tools: ./t'),
  ],
  [
    'the third button moves to the front',
    moveMenuItem(before, 'a', './w', './x'),
    menu('a: ./w ./x group (./y ./z)', 'tools: ./t'),
  ],
  [
    'a group moves to the end',
    moveMenuItem(before, 'a', 'group'),
    menu('a: ./x ./w group (./y ./z)', 'tools: ./t'),
  ],
  ['a button of another chapter stays', moveMenuItem(before, 'a', './t', './x'), before],
])('%s', (_, now, expected) => expect(now).toEqual(expected));

test('the marketplace has the ribbon and what else there is, each dialog once, and nothing of the tools', () => {
  const card = { modal: 'one', name: 'One', icon: '', from: '/m' };
  const offered = menu('a: ./x ./hidden /m/one /m/missing', 'b: /m/one', 'tools: ./u');
  const shelves = makeShelves(before, offered, new Map([['/m/one', card]]));
  expect(shelves).toEqual([
    {
      tab: 'a',
      name: 'A',
      dialogs: [
        ...['./x', './y', './z', './w'].map((path) => ({ path, installed: true, card: undefined })),
        { path: './hidden', installed: false, card: undefined },
        { path: '/m/one', installed: false, card },
      ],
    },
    { tab: 'b', name: 'B', dialogs: [] },
  ]);
});
