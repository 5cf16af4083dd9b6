import type { EditorState } from '@codemirror/state';

// R counts characters, the editor UTF-16 units: beyond the first 65,536 characters two make one.
const characters = (text: string) => [...text].length;

/**
 * The part of a script that a run at the cursor is about, in characters from 1: the selection, or the
 * cursor's line when nothing is selected.
 */
export function rangeAtCursor({ doc, selection }: EditorState) {
  const { main } = selection;
  const { from, to } = main.empty ? doc.lineAt(main.head) : main;
  const startPosition = characters(doc.sliceString(0, from)) + 1;
  return { startPosition, endPosition: startPosition + characters(doc.sliceString(from, to)) };
}

/** The start of the line that holds the character after the first `position` ones. */
export function lineAfter({ doc }: EditorState, position: number): number {
  const before = [...doc.toString()].slice(0, position).join('');
  return doc.lineAt(before.length).from;
}
