const fence = '```';

export interface Chunk {
  lang: 'r' | 'python';
  code: string;
  eval: true | string;
}

/** Code as the text of a cell: an R chunk, unless it opens with a fence of its own. */
export function fenced(code: string): string {
  const opened = code.startsWith(fence) ? code : `${fence}{r}\n${code}`;
  return /```\n?$/.test(opened) ? opened : `${opened}\n${fence}`;
}

/** The code of the first chunk in a cell, up to the last closing fence; nothing when the text is Markdown. */
export function readChunk(text: string): Chunk | undefined {
  const withEval = /```\{([^\r\n]*) eval=([^\r\n]*)\}[\r\n]([\s\S]+)[\r\n]```/i.exec(text);
  const plain = /```\{(r|python)\s*\}[\r\n]([\s\S]+)[\r\n]```/i.exec(text);
  const [, named = '', value, code = ''] = withEval ?? [undefined, plain?.[1], true as const, plain?.[2]];
  const lang = /^(r|python)\b/i.exec(named)?.[1]?.toLowerCase();
  return lang === 'r' || lang === 'python' ? { lang, code, eval: value ?? true } : undefined;
}
