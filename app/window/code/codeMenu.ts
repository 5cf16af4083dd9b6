import type { EditorView } from '@codemirror/view';
import type { MenuItem } from '../frame/menus';
import { paste } from '../frame/textMenu';
import { selectedText } from './codeEditor';

/** What any code editor offers on a right click. */
export const codeMenu = (editor: EditorView): MenuItem[] => [
  { label: 'Copy', icon: 'ti-copy', action: () => navigator.clipboard.writeText(selectedText(editor)) },
  {
    label: 'Paste',
    icon: 'ti-clipboard',
    async action() {
      await paste((text) => editor.dispatch(editor.state.replaceSelection(text)));
      editor.focus();
    },
  },
  {
    label: 'Select All',
    icon: 'ti-select-all',
    action: () => {
      editor.dispatch({ selection: { anchor: 0, head: editor.state.doc.length } });
      editor.focus();
    },
  },
];
