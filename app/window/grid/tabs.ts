import type { ColumnsMessage } from '../../shared/backend';
import { rString } from '../../shared/rText';
import { element } from '../../shell/page/element';
import { checkActiveDataset } from '../datasets/active';
import { nameOf } from '../datasets/columns';
import { chosen, type OpenDataset, openDatasets } from '../datasets/openDatasets';
import { RowModel } from '../datasets/rowModel';
import { send } from '../host';
import { allowCellBlocks } from './cellBlocks';
import { addDatagridContextMenu } from './contextMenus';
import { makeDataGrid, mostColumns } from './dataGrid';
import { refreshDataset, settlePages } from './fetchRows';
import { commitEdit } from './makeGrid';
import { idStem } from './names';
import { makeVariableGrid } from './variableGrid';

const byId = (id: string) => document.getElementById(id) as HTMLElement;

/** Gives a dataset its tab and its panes, and shows it. */
export function openTab({ name, cols: columns, blank = false }: ColumnsMessage) {
  const stem = idStem(name, (taken) => !!document.getElementById(`${taken}-li`));
  const tab = element(
    'button',
    { type: 'button', id: `${stem}-li`, className: 'tab', role: 'tab', title: name },
    name,
    element('i', { className: 'ti ti-x tab-close', title: 'Close' }),
  );
  tab.setAttribute('aria-controls', `${stem}-data`);
  tab.addEventListener('click', () => chooseDataset(name));
  byId('datasetNav').append(tab);

  const makePane = (view: 'data' | 'var') => {
    const pane = element('div', { id: `${stem}-${view}`, className: 'tableContent' });
    pane.setAttribute('dataset', name);
    byId('tableContentTabs').append(pane);
    return pane;
  };
  const dataPane = makePane('data');
  const variablePane = makePane('var');

  const rows = new RowModel();
  const dataGrid = makeDataGrid(name, dataPane, rows, columns);
  const dataset: OpenDataset = {
    name,
    blank,
    columns,
    rows,
    tab,
    dataPane,
    variablePane,
    dataGrid,
    pagesDue: 0,
    waiting: [],
  };
  openDatasets.set(name, dataset);
  addDatagridContextMenu(dataset);
  allowCellBlocks(dataset);
  noteVariables(dataset);
  chooseDataset(name);
}

const chosenDataset = () => openDatasets.get(chosen.name ?? '');

/** Writes the variables' names on the panes and their number below them. */
export function noteVariables(dataset: OpenDataset) {
  const names = dataset.columns.map(nameOf).join('|||');
  for (const pane of [dataset.dataPane, dataset.variablePane]) pane.setAttribute('variables', names);
  showSize();
}

export function showSize() {
  const dataset = chosenDataset();
  const count = (number: number, what: string) =>
    `${number.toLocaleString('en')} ${what}${number === 1 ? '' : 's'}`;
  const { rows = [], columns = [] } = dataset ?? {};
  const partly = columns.length > mostColumns && !chosen.variables;
  const shown = partly ? ` (the first ${mostColumns.toLocaleString('en')} are shown)` : '';
  byId('datasetSize').textContent = dataset
    ? `${count(rows.length, 'row')} · ${count(columns.length, 'variable')}${shown}`
    : '';
}

function chooseDataset(name: string | undefined) {
  chosen.name = name;
  showView();
  chosenDataset()?.tab.scrollIntoView({ block: 'nearest', inline: 'nearest' });
}

export function activateDatatab() {
  chosen.variables = false;
  showView();
}

export function activateVartab() {
  chosen.variables = true;
  showView();
}

/** Shows the chosen view of the chosen dataset, and nothing of the others. */
function showView() {
  const mark = (tab: HTMLElement, active: boolean) => {
    tab.classList.toggle('active', active);
    tab.ariaSelected = String(active);
  };
  mark(byId('datagridtab'), !chosen.variables);
  mark(byId('vargridtab'), chosen.variables);
  for (const dataset of openDatasets.values()) {
    const active = dataset.name === chosen.name;
    mark(dataset.tab, active);
    dataset.dataPane.hidden = !active || chosen.variables;
    dataset.variablePane.hidden = !active || !chosen.variables;
  }
  showSize();
  fitGrid();
  if (chosen.variables) return;
  checkActiveDataset();
  refreshDataset();
}

/** Fits the shown grid to its pane. */
export function fitGrid() {
  // Measuring would close an open editor and forget what was typed.
  commitEdit();
  const dataset = chosenDataset();
  if (!dataset) return;
  if (chosen.variables) dataset.variableGrid ??= makeVariableGrid(dataset);
  (chosen.variables ? dataset.variableGrid : dataset.dataGrid)?.resizeCanvas();
}

/** Takes away a dataset's tab and panes, and shows the last of the others. */
export function closeDatasetInUI(name: string) {
  const dataset = openDatasets.get(name);
  if (!dataset) return;
  openDatasets.delete(name);
  dataset.dataGrid.destroy();
  dataset.variableGrid?.destroy();
  for (const part of [dataset.tab, dataset.dataPane, dataset.variablePane]) part.remove();
  settlePages(dataset, 0);
  if (chosen.name === name) chooseDataset([...openDatasets.keys()].pop());
}

export function closeDatasetInR(datasetName: string) {
  const cmd = `KivocloseDataset(${rString(datasetName)})`;
  void send('runR', { cmd, eval: true, datasetName, splitIgnore: 'TRUE', echo: 'FALSE' });
}
