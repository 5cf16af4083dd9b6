import type { EditorState } from '@codemirror/state';

/**
 * The part of a script that a run at the cursor is about, counted from 1 as texts of the window are: the
 * selection, or the cursor's line when nothing is selected.
 */
export function rangeAtCursor({ doc, selection }: EditorState) {
  const { main } = selection;
  // Who has typed the last code may have pressed Enter before running it.
  const head = Math.min(main.head, doc.toString().trimEnd().length);
  const { from, to } = main.empty ? doc.lineAt(head) : main;
  return { startPosition: from + 1, endPosition: to + 1 };
}
