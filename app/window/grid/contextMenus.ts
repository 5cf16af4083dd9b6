import type { SlickGrid } from 'slickgrid';
import type { ColumnProperties } from '../../shared/backend';
import { firstFree } from '../../shared/names';
import { showBox } from '../../shell/page/boxes';
import { nameOf } from '../datasets/columns';
import type { OpenDataset } from '../datasets/openDatasets';
import { attachContextMenu } from '../frame/contextMenu';
import type { MenuItem } from '../frame/menus';
import { convertVariable, deleteVariable, insertVariable, type NewVariable, newVariables } from './editCalls';
import { addFactorLevel } from './levelBoxes';
import { commitEdit } from './makeGrid';
import { sendCommand, sendDeletion, sendNewRow } from './sendEdit';

/** A menu entry for one dataset; `run` gives the R call that does the work, unless it does it itself. */
interface Command {
  label: string;
  icon: string;
  begins?: boolean;
  run(): string | void | Promise<void>;
}

const variableIcons: Record<NewVariable, string> = {
  Date: 'ti-calendar-plus',
  DateTime: 'ti-clock-plus',
  Numeric: 'ti-ruler-2',
  Character: 'ti-letter-case',
  Factor: 'ti-triangle-square-circle',
};

/** What can be done to the rows at `row`. */
function rowCommands(dataset: OpenDataset, row: number): Command[] {
  return [
    {
      label: 'Insert Data Row Above',
      icon: 'ti-row-insert-top',
      run: () => sendNewRow(dataset, row),
    },
    {
      label: 'Insert Data Row Below',
      icon: 'ti-row-insert-bottom',
      run: () => sendNewRow(dataset, row + 1),
    },
    { label: 'Delete Data Row', icon: 'ti-row-remove', run: () => sendDeletion(dataset, row) },
  ];
}

/** What can be done to the variable at `index`, and beside it; the column of row numbers lies at -1. */
function variableCommands(dataset: OpenDataset, index: number, deleteLabel: string): Command[] {
  const { name, columns } = dataset;
  const insert = (kind: NewVariable, position: number) => () =>
    insertVariable(name, firstFree('newVariable', columns.map(nameOf)), kind, position);
  const inserts = (Object.keys(newVariables) as NewVariable[]).flatMap((kind, at): Command[] => {
    const label = `Insert New ${kind} Variable`;
    return [
      { label, icon: variableIcons[kind], begins: !at, run: insert(kind, Math.max(1, index + 1)) },
      { label: `${label} at End`, icon: variableIcons[kind], run: insert(kind, columns.length + 1) },
    ];
  });

  if (!columns[index]) return inserts;
  // Its name may have been typed just before the menu opened.
  const variable = () => nameOf(dataset.columns[index] as ColumnProperties);
  const convert = (to: Parameters<typeof convertVariable>[2]) => () => convertVariable(name, variable(), to);
  return [
    { label: 'Add Factor Level', icon: 'ti-list', begins: true, run: () => addFactorLevel(dataset, index) },
    { label: 'Make Factor', icon: variableIcons.Factor, run: convert('Factor') },
    { label: 'Make Character', icon: variableIcons.Character, run: convert('String') },
    { label: 'Make Numeric', icon: variableIcons.Numeric, run: convert('Numeric') },
    ...inserts,
    {
      label: deleteLabel,
      icon: 'ti-column-remove',
      begins: true,
      run: () => deleteVariable(name, variable()),
    },
  ];
}

async function runCommand(dataset: OpenDataset, command: Command) {
  if (dataset.split.length) {
    await showBox({
      kind: 'warning',
      title: 'Operation failed!',
      message:
        'You have split this dataset by one or more factor variables. Please remove the split by going to ' +
        'Datasets > Group By > Remove split and retry.',
      buttons: ['Ok'],
    });
    return;
  }
  const cmd = await command.run();
  if (cmd) void sendCommand(dataset, cmd);
}

/** Opens the menu of the cell under the pointer, which becomes the current one, or that of the place without cells. */
function attach(
  pane: HTMLElement,
  dataset: OpenDataset,
  grid: SlickGrid,
  commandsAt: (row: number, cell: number) => Command[],
  commandsBeside = (): Command[] => [],
) {
  attachContextMenu(pane, (target): MenuItem[] => {
    const at = grid.getCellFromEvent({ target } as unknown as Event);
    // The grid itself would forget what was typed.
    commitEdit();
    if (at) grid.setActiveCell(at.row, Math.max(1, at.cell));
    // The menu gives the keyboard back to where it was, and the editor is gone.
    grid.focus();
    const commands = at ? commandsAt(at.row, at.cell) : commandsBeside();
    return commands.map((command) => ({
      ...command,
      action: () => runCommand(dataset, command),
    }));
  });
}

export function addDatagridContextMenu(dataset: OpenDataset) {
  const { dataPane, dataGrid, rows } = dataset;
  const first = {
    label: 'Insert Data Row',
    icon: 'ti-row-insert-bottom',
    run: () => sendNewRow(dataset, 0),
  };
  attach(
    dataPane,
    dataset,
    dataGrid,
    (row, cell) => {
      const field = dataGrid.getColumns()[cell]?.id;
      const index = typeof field === 'number' ? field : -1;
      return [...rowCommands(dataset, row), ...variableCommands(dataset, index, 'Delete Column')];
    },
    () => (rows.length ? [] : [first]),
  );
}

export function addVargridContextMenu(dataset: OpenDataset, grid: SlickGrid) {
  attach(dataset.variablePane, dataset, grid, (row) => variableCommands(dataset, row, 'Delete Variable'));
}
