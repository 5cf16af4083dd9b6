import { EventEmitter } from 'node:events';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { WebSocket } from 'ws';
import { pageLeft, shownElsewhere } from '../../shared/steadyLine';
import { windowLine } from './line';

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

const connection = () => Object.assign(new EventEmitter(), { send() {}, close() {}, terminate() {} });
const hour = 3_600_000;

test.each([
  ['closed', pageLeft, undefined, true],
  ['loaded anew over a slow line', pageLeft, 'another', false],
  ['asleep for hours with its machine', 1006, undefined, false],
  ['gone in a crash of its browser', 1001, undefined, false],
])('a page that is %s', (_, code, next, ends) => {
  const gone = vi.fn();
  const line = windowLine({}, gone);
  const first = connection();
  line.join(first as unknown as WebSocket, 'page');
  first.emit('close', code);
  vi.advanceTimersByTime(8_000);
  expect(gone).not.toBeCalled();
  if (next) line.join(connection() as unknown as WebSocket, next);
  vi.advanceTimersByTime(3 * hour);
  expect(gone).toBeCalledTimes(Number(ends));
});

test('a page that waits for the window gets it once the other one has left for good', () => {
  const line = windowLine({}, () => {});
  const [first, ...others] = [1, 2, 3].map(() => Object.assign(connection(), { close: vi.fn() }));
  line.join(first as unknown as WebSocket, 'page');
  first?.emit('close', pageLeft);
  for (const other of others) {
    line.join(other as unknown as WebSocket, 'another', 'later');
    vi.advanceTimersByTime(5_000);
  }
  expect(others.map(({ close }) => close.mock.calls)).toEqual([[[shownElsewhere]], []]);
});
