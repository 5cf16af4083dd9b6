import { cellOf } from '../output/codeCell';
import { isSvg, pictureData, svgText } from '../output/pictures';
import { replaceTags } from '../output/replaceTags';
import { getKey } from '../runRecords';
import type { SavedGroup, SavedResult, SavedRow } from './savedGroups';

/** How typeset TeX is written: as TeX, to be typeset again, or as MathML, which browsers show. */
export type Formulas = 'TeX' | 'MathML';

/** Takes down an output tab; fails when the results of a cell are not those of its text. */
export async function readTab(pane: Element, formulas: Formulas): Promise<SavedGroup[]> {
  const groups = [...pane.querySelectorAll<HTMLElement>(':scope > .outputGroup')];
  return Promise.all(groups.map((group) => readGroup(group, formulas)));
}

async function readGroup(group: HTMLElement, formulas: Formulas): Promise<SavedGroup> {
  const id = group.querySelector<HTMLElement>(':scope > .card-header > [data-do=reopen]')?.dataset.dialog;
  const rows = [...group.querySelectorAll<HTMLElement>(':scope > .output-row')];
  return {
    title: group.querySelector('h2')?.textContent ?? '',
    ...(id !== undefined && { dialog: { dialog: { id }, ...getKey<object>('modals', group.id) } }),
    rows: await Promise.all(rows.map((row) => readRow(row, formulas))),
  };
}

async function readRow(row: HTMLElement, formulas: Formulas): Promise<SavedRow> {
  const cell = cellOf(row.dataset.row ?? '');
  const results = [...(row.querySelector(':scope > .results')?.children ?? [])];
  if ((cell && !cell.submitted) || results.some((result) => result.matches('.busy-spinner')))
    throw new Error('The results of a cell are still to come.');
  return {
    code: cell?.text ?? '',
    results: await Promise.all(results.map((result) => readResult(result, formulas))),
  };
}

async function readResult(result: Element, formulas: Formulas): Promise<SavedResult> {
  if (result instanceof HTMLImageElement) return { markup: await readPicture(result) };
  if (result.matches('pre.text')) return { text: result.textContent };
  const copy = result.cloneNode(true) as Element;
  copy.removeAttribute('tabindex');
  for (const formula of copy.querySelectorAll('.katex')) writeFormula(formula, formulas);
  return { markup: copy.matches('.markup') ? copy.innerHTML : copy.outerHTML };
}

async function readPicture(picture: HTMLImageElement): Promise<string> {
  if (isSvg(picture)) return replaceTags(await svgText(picture));
  return `<img class="picture" alt="Plot" src="${await pictureData(picture)}">`;
}

function writeFormula(formula: Element, formulas: Formulas) {
  const math = formula.querySelector('math');
  const tex = math?.querySelector('annotation');
  if (!math || !tex) return;
  const source = tex.textContent;
  tex.remove();
  const display = formula.closest('.katex-display');
  if (formulas === 'MathML') formula.replaceWith(math);
  else if (display) display.replaceWith(`$$${source}$$`);
  else formula.replaceWith(`\\(${source}\\)`);
}
