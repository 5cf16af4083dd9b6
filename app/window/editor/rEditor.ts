import { indentWithTab } from '@codemirror/commands';
import type { EditorState } from '@codemirror/state';
import type { EditorView } from '@codemirror/view';
import type { Handlers } from '../../shared/link';
import type { WindowCalls } from '../../shared/messages';
import { codeEditor, selectedText } from '../code/codeEditor';
import { codeMenu } from '../code/codeMenu';
import { attachContextMenu } from '../frame/contextMenu';
import { send } from '../host';
import { runScript } from '../output/runScript';
import { rangeAtCursor } from './cursorRun';

let editor: EditorView;

/** A run at the cursor until R, which may still be busy, has told where the code after it begins. */
let begun: { state: EditorState; results?: string; more: number } | undefined;

/** The script in the R editor. */
export const scriptText = (): string => editor.state.doc.toString();

/** Puts a text at the end of the script and goes there. */
export function appendText(text: string) {
  const { length } = editor.state.doc;
  editor.dispatch({
    changes: { from: length, insert: text },
    selection: { anchor: length + text.length },
    scrollIntoView: true,
  });
}

/**
 * Runs what is selected, or the expression at the cursor. A `smart` run takes the selection as a place in the
 * script too, so that whole expressions run and the cursor moves on.
 */
function executeSelected({ smart = false } = {}) {
  void send('usageEvent', { category: 'console', action: 'executeSelected', title: '' });
  const selected = selectedText(editor);
  if (selected && !smart) runScript(selected);
  else runAtCursor();
  return true;
}

/** Runs the code at the cursor and `more` times what follows it. */
function runAtCursor(more = 0) {
  // Code with a syntax error ends without telling anything.
  if (begun && document.getElementById(`${begun.results}`)?.querySelector('.busy-spinner')) {
    begun.more++;
    return;
  }
  const { state } = editor;
  begun = { state, results: runScript(scriptText(), rangeAtCursor(state)), more };
}

function executeAll() {
  void send('usageEvent', { category: 'console', action: 'executeAll', title: '' });
  runScript(scriptText());
}

function makeEditor() {
  return codeEditor({
    parent: document.getElementById('console') as HTMLElement,
    language: 'r',
    placeholder: 'Type R code here. Ctrl+Enter runs the line or the selection.',
    keys: [
      { key: 'Mod-Enter', run: () => executeSelected(), shift: () => executeSelected({ smart: true }) },
      // Escape before it leaves the editor.
      indentWithTab,
    ],
  });
}

/** Empties the editor for good: there is no undoing it. */
function clearConsole() {
  editor.destroy();
  editor = makeEditor();
}

/** Makes the R editor and gives its bar something to do. */
export function startEditor() {
  editor = makeEditor();
  attachContextMenu(editor.dom.parentElement as HTMLElement, () => [
    { label: 'Execute', icon: 'ti-player-play', action: () => executeSelected() },
    { label: 'Execute all', icon: 'ti-player-track-next', action: executeAll },
    ...codeMenu(editor),
  ]);
  document.getElementById('executeConsole')?.addEventListener('click', () => executeSelected());
  document.getElementById('clearConsole')?.addEventListener('click', clearConsole);
}

export const editorHandlers = {
  /** R says where the code after the run begins. Whoever has gone on writing, or elsewhere, stays there. */
  jumpCursor({ position }) {
    const run = begun;
    begun = undefined;
    const { doc, selection } = editor.state;
    if (run?.state.doc !== doc || !run.state.selection.eq(selection)) return;
    editor.dispatch({ selection: { anchor: doc.lineAt(position).from }, scrollIntoView: true });
    if (run.more) runAtCursor(run.more - 1);
  },
} satisfies Partial<Handlers<WindowCalls>>;
