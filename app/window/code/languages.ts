import { markdown } from '@codemirror/lang-markdown';
import { pythonLanguage } from '@codemirror/lang-python';
import { StreamLanguage } from '@codemirror/language';
import { r } from '@codemirror/legacy-modes/mode/r';

/** The mode itself does not tell the name of a function that is called from other names. */
export const rLanguage = StreamLanguage.define({
  ...r,
  token(stream, state) {
    const style = r.token(stream, state);
    return /^(variable|builtin)$/.test(`${style}`) && stream.match(/^\s*\(/, false)
      ? 'variableName.special'
      : style;
  },
});

/** Markdown whose fenced R and Python chunks are read as such. */
const document = markdown({
  codeLanguages(fence) {
    if (/^\{?r\b/i.test(fence)) return rLanguage;
    return /^\{?python\b/i.test(fence) ? pythonLanguage : null;
  },
});

export const languages = { r: rLanguage, document };
