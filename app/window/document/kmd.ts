import { parse, stringify } from 'yaml';
import { escapeMarkup } from '../markup/escape';
import { readChunk } from '../output/chunks';
import { header } from './header';
import { apart, fence, isChunk, type SavedGroup, type SavedResult } from './savedGroups';

/*
 * The output document: an R Markdown text in which blocks between fences hold what that knows nothing of. Each
 * block's first line names its kind.
 */

const block = (kind: string, content: string) => `${fence}{${kind}}\n${content}\n${fence}\n`;

export function writeKmd(groups: SavedGroup[], name: string): string {
  return header(name) + groups.map(writeGroup).join('');
}

function writeGroup({ title, dialog, rows }: SavedGroup): string {
  const head = dialog
    ? block('dialog', `---\n${writeYaml({ ...dialog, output_title: title })}`)
    : title && block('console', title);
  return (
    head + rows.map(({ code, results }) => `\n${apart(code)}\n${results.map(writeResult).join('')}`).join('')
  );
}

/** Texts stand on one line with escapes, so that none of them can end the block. */
const writeYaml = (record: object) =>
  stringify(record, {
    defaultStringType: 'QUOTE_DOUBLE',
    defaultKeyType: 'PLAIN',
    doubleQuotedAsJSON: true,
    lineWidth: 0,
  }).trimEnd();

const isFenced = /^```/m;

function writeResult(result: SavedResult): string {
  if ('text' in result && !isFenced.test(result.text)) return result.text && block('code', result.text);
  const markup = 'text' in result ? `<pre class="text">${escapeMarkup(result.text)}</pre>` : result.markup;
  // Markup has another way to write a fence, which does not end the block.
  return block('html', markup.replace(/^```/gm, '&#96;``'));
}

interface Block {
  /** What it stands between; empty for the Markdown between the others. */
  fence: string;
  /** The rest of its first line. */
  head: string;
  kind: string;
  lines: string[];
}

const opening = /^(`{3,})(\{(console|dialog|html|code|r|python)\b.*\}\s*)$/;

function readBlocks(text: string): Block[] {
  const words = () => ({ fence: '', head: '', kind: '', lines: [] });
  const blocks: Block[] = [];
  let block: Block = words();
  const end = (next: Block) => {
    blocks.push(block);
    block = next;
  };
  for (const line of text.split('\n')) {
    const [, opened = '', head = '', kind = ''] = opening.exec(line) ?? [];
    // Longer fences stand around code that writes such blocks.
    if (opened && block.fence.length <= fence.length) end({ fence: opened, head, kind, lines: [] });
    else if (block.fence && line.trimEnd() === block.fence) end(words());
    else block.lines.push(line);
  }
  end(words());
  return blocks;
}

/** Reads an output document, or any R Markdown text. */
export function readKmd(text: string): SavedGroup[] {
  const groups: SavedGroup[] = [];
  const body = text.replace(/\r\n?/g, '\n').replace(/^---\n.*?\n---[ \t]*(?:\n|$)/s, '');
  for (const found of readBlocks(body)) addBlock(groups, found);
  return groups;
}

function addBlock(groups: SavedGroup[], { kind, head, lines }: Block) {
  const content = lines.join('\n');
  const group = groups.at(-1);
  const row = group?.rows.at(-1);
  const isText = row && row.code !== '' && !isChunk(row.code);
  switch (kind) {
    case 'console':
      groups.push({ title: content.trim(), rows: [] });
      break;
    case 'dialog':
      groups.push(readDialog(content));
      break;
    case 'html':
    case 'code': {
      // Markdown is shown anew from its text.
      if (!group || isText) break;
      const result = kind === 'html' ? { markup: content } : { text: content };
      if (row) row.results.push(result);
      else group.rows.push({ code: '', results: [result] });
      break;
    }
    case '':
      if (!content.trim()) break;
      if (group && !row) group.rows.push({ code: content.trim(), results: [] });
      else groups.push({ title: '', rows: [{ code: content.trim(), results: [] }] });
      break;
    default: {
      const chunk = `${fence}${head}\n${content}\n${fence}`;
      // Options of a chunk that the program can't run with are left out.
      const code = readChunk(chunk) ? chunk : `${fence}{${kind}}\n${content}\n${fence}`;
      if (group && !isText) group.rows.push({ code, results: [] });
      else groups.push({ title: 'Custom R Code', rows: [{ code, results: [] }] });
    }
  }
}

function readDialog(content: string): SavedGroup {
  const { output_title, ...dialog } = Object(parse(content, { schema: 'core' }));
  return { title: `${output_title ?? ''}`, dialog, rows: [] };
}
