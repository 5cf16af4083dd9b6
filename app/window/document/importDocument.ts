import { unzipSync } from 'fflate';
import type { FileContent } from '../../shared/desktop';
import { element } from '../../shell/page/element';
import { send } from '../host';
import { cleanMarkup } from '../markup/clean';
import { markupBlock } from '../markup/markupBlock';
import { typesetTex } from '../markup/tex';
import { showMarkdown } from '../output/execute';
import { addCell, addDialogHeaderGroup, addWidgetInputGroup, newCommandGroup } from '../output/groups';
import { drawSvg, loneSvg } from '../output/pictures';
import { newOutputWindow } from '../output/tabs';
import { tellUsage } from '../outputUsage';
import { saveKey } from '../runRecords';
import { readKmd } from './kmd';
import { reportFile } from './reportFile';
import { isChunk, type SavedGroup, type SavedResult } from './savedGroups';

/** Shows an output document in a tab of its own. Nothing in it runs. */
export async function importKvMarkdown(path: string) {
  tellUsage('import_start');
  const groups = readKmd(textIn(await send('readFile', { path })));
  newOutputWindow(reportFile(path).name);
  document.getElementById('outputTabs')?.scrollTo(0, 0);
  for (const group of groups) await showGroup(group);
  tellUsage('import_done');
}

/** No text is longer in a browser, whatever a small archive may unfold to. */
const longest = 2 ** 29;

/** The text of an archive's first entry; any other file is the text itself. */
function textIn(content: FileContent): string {
  if ('text' in content && !content.text.startsWith('PK')) return content.text;
  const bytes =
    'text' in content
      ? new TextEncoder().encode(content.text)
      : Uint8Array.from(atob(content.base64), (character) => character.charCodeAt(0));
  const entries = unzipSync(bytes, { filter: ({ originalSize }) => originalSize < longest });
  return new TextDecoder().decode(Object.values(entries)[0]);
}

async function showGroup({ title, dialog, rows }: SavedGroup) {
  const group = newCommandGroup();
  const { id } = Object(dialog?.dialog);
  if (dialog) saveKey('modals', group, dialog);
  addDialogHeaderGroup(typeof id === 'string' ? id : null, group, title);
  for (const [at, { code, results }] of rows.entries()) {
    const row = at ? newCommandGroup() : group;
    addWidgetInputGroup(group, row);
    if (code) addCell(row, code, true);
    const area = document.getElementById(`${row}_r_out`) as HTMLElement;
    if (code && !isChunk(code)) showMarkdown(code, area);
    area.append(...results.map(drawResult));
    await typesetTex(area);
  }
}

function drawResult(result: SavedResult): HTMLElement {
  if ('text' in result) return element('pre', { className: 'text' }, result.text);
  const svg = loneSvg(result.markup);
  if (svg) return drawSvg(svg);
  const clean = cleanMarkup(result.markup);
  const [only, ...others] = clean.children;
  // What the program itself has drawn, beside markup that R had written.
  const isOwn = !others.length && only?.matches('pre[class], h3, img');
  return isOwn ? (only as HTMLElement) : markupBlock(clean);
}
