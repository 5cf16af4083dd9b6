import MarkdownIt from 'markdown-it';
import { cleanMarkup } from './clean';

const markdown = new MarkdownIt({ html: true, linkify: true, typographer: true });

/** TeX between its marks reaches the page as it was typed; `$…$` gets the marks that need no guessing. */
markdown.inline.ruler.before('escape', 'tex', (state, silent) => {
  const marked = /\$\$[\s\S]+?\$\$|\\\([\s\S]+?\\\)|\\\[[\s\S]+?\\\]|\$(?![\s$])[^$\n]*[^\s$\\]\$(?!\d)/y;
  marked.lastIndex = state.pos;
  const tex = marked.exec(state.src)?.[0];
  if (!tex) return false;
  if (!silent) state.push('text', '', 0).content = tex.replace(/^\$([^$]+)\$$/, '\\($1\\)');
  state.pos += tex.length;
  return true;
});

export const renderMarkdown = (text: string): DocumentFragment => cleanMarkup(markdown.render(text));
