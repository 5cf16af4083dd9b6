import { element } from '../../shell/page/element';
import { send } from '../host';
import { cleanMarkup } from '../markup/clean';
import { markupBlock } from '../markup/markupBlock';
import { typesetTex } from '../markup/tex';
import { keepState } from '../output/dialogStates';
import { showMarkdown } from '../output/execute';
import { addCell, addDialogHeaderGroup, addWidgetInputGroup, newCommandGroup } from '../output/groups';
import { addResult } from '../output/items';
import { drawSvg, linkedPlot, loneSvg } from '../output/pictures';
import { untilOver } from '../output/runCode';
import { isChunk, type SavedGroup, type SavedResult, type SavedRow } from './savedGroups';

/** Shows a saved group at once, below the others of the active output tab. Nothing in it runs. */
export async function showGroup({ title, dialog, rows }: SavedGroup, group = newCommandGroup()) {
  const { id } = Object(dialog?.dialog);
  addDialogHeaderGroup(typeof id === 'string' ? id : null, group, title);
  if (dialog) keepState(group, dialog);
  const areas = rows.map((row, at) => showRow(row, group, row.state?.id ?? (at ? newCommandGroup() : group)));
  await Promise.all(areas.map(typesetTex));
}

function showRow({ code, results, state }: SavedRow, group: string, row: string) {
  const { isNew = false, open = false, draft, runs = false } = state ?? {};
  addWidgetInputGroup(group, row, open ? 'block' : 'none');
  const cell = (code || !results.length) && addCell(row, code, !isNew);
  if (cell && draft !== undefined) cell.edit(draft);
  const area = document.getElementById(`${row}_r_out`) as HTMLElement;
  if (isNew || !code || isChunk(code)) for (const result of results) addResult(area, drawResult(result));
  else showMarkdown(code, area);
  if (runs) void untilOver(area, send('runOver', { row }));
  return area;
}

function drawResult(result: SavedResult): HTMLElement {
  if ('text' in result) return element('pre', { className: 'text' }, result.text);
  const plot = linkedPlot(result.markup);
  if (plot) return plot;
  const svg = loneSvg(result.markup);
  if (svg) return drawSvg(svg);
  const clean = cleanMarkup(result.markup);
  const [only, ...others] = clean.children;
  // What the program itself has drawn, beside markup that R had written.
  const isOwn = !others.length && only?.matches('pre[class], h3, img');
  return isOwn ? (only as HTMLElement) : markupBlock(clean);
}
