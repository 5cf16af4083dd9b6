import type { EditorView } from '@codemirror/view';
import type { ContextEntry } from '../frame/contextMenu';
import { showNotice } from '../frame/notices';
import { selectedText } from './codeEditor';

/** What any code editor offers on a right click. */
export const codeMenu = (editor: EditorView): ContextEntry[] => [
  { label: 'Copy', icon: 'ti-copy', action: () => navigator.clipboard.writeText(selectedText(editor)) },
  { label: 'Paste', icon: 'ti-clipboard', action: () => paste(editor) },
  {
    label: 'Select All',
    icon: 'ti-select-all',
    action: () => {
      editor.dispatch({ selection: { anchor: 0, head: editor.state.doc.length } });
      editor.focus();
    },
  },
];

async function paste(editor: EditorView) {
  try {
    editor.dispatch(editor.state.replaceSelection(await navigator.clipboard.readText()));
  } catch {
    showNotice('The browser keeps the clipboard to itself. Press Ctrl+V to paste.');
  }
  editor.focus();
}
