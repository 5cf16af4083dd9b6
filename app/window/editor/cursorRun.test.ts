import { EditorState } from '@codemirror/state';
import { expect, test } from 'vitest';
import { rangeAtCursor } from './cursorRun';

const script = (doc: string, anchor: number, head = anchor) =>
  EditorState.create({ doc, selection: { anchor, head } });

test.each([
  ['the first line', script('x <- 1', 3), 1, 7],
  ['the second line', script('x <- 1\ny <- 2', 9), 8, 14],
  ['an empty line', script('x\n\ny', 2), 3, 3],
  ['the last code, from the empty line below it', script('x\ny\n', 4), 3, 4],
  ['a line after a character of two units', script('"📈"\nx', 5), 6, 7],
  ['a selection whose text also stands earlier', script('x\ny\nx', 5, 4), 5, 6],
])('a run at the cursor covers %s', (_, state, startPosition, endPosition) =>
  expect(rangeAtCursor(state)).toEqual({ startPosition, endPosition }),
);
