import { EditorState } from '@codemirror/state';
import { expect, test } from 'vitest';
import { lineAfter, rangeAtCursor } from './cursorRun';

const script = (doc: string, anchor: number, head = anchor) =>
  EditorState.create({ doc, selection: { anchor, head } });

test.each([
  ['the first line', script('x <- 1', 3), 1, 7],
  ['the second line', script('x <- 1\ny <- 2', 9), 8, 14],
  ['an empty line', script('x\n\ny', 2), 3, 3],
  ['a line after a character of two units', script('"📈"\nx', 5), 5, 6],
  ['a selection whose text also stands earlier', script('x\ny\nx', 5, 4), 5, 6],
])('a run at the cursor covers %s', (_, state, startPosition, endPosition) =>
  expect(rangeAtCursor(state)).toEqual({ startPosition, endPosition }),
);

test.each([
  [0, 0],
  [3, 0],
  [4, 5],
  [99, 8],
])('after %i characters the cursor goes to %i', (position, at) =>
  expect(lineAfter(script('"📈"\nab\nc', 0), position)).toBe(at),
);
