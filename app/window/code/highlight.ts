import { classHighlighter, highlightCode } from '@lezer/highlight';
import { rLanguage } from './languages';

/** R text with its colours, for places that need no editor. */
export function highlightR(code: string): DocumentFragment {
  const shown = document.createDocumentFragment();
  highlightCode(
    code,
    rLanguage.parser.parse(code),
    classHighlighter,
    (text, classes) => {
      if (!classes) return shown.append(text);
      const token = document.createElement('span');
      token.className = classes;
      token.textContent = text;
      shown.append(token);
    },
    () => shown.append('\n'),
  );
  return shown;
}
