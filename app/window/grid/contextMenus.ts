import type { Column, SlickGrid } from 'slickgrid';
import { showBox } from '../../shell/page/boxes';
import { nameOf } from '../datasets/columns';
import type { OpenDataset } from '../datasets/openDatasets';
import { attachContextMenu } from '../frame/contextMenu';
import type { MenuItem } from '../frame/menus';
import { convertVariable, type NewVariable, newVariables } from './editCalls';
import { changeVariable, deleteRow, deleteVariable, insertRow, insertVariable } from './edits';
import { addFactorLevel } from './levelBoxes';
import { commitEdit } from './makeGrid';

/** A menu entry for one dataset. */
interface Command {
  label: string;
  icon: string;
  begins?: boolean;
  run(): void | Promise<void>;
}

const variableIcons: Record<NewVariable, string> = {
  Date: 'ti-calendar-plus',
  DateTime: 'ti-clock-plus',
  Numeric: 'ti-ruler-2',
  Character: 'ti-letter-case',
  Factor: 'ti-triangle-square-circle',
};

/** What can be done to the row that the person sees at `place`. */
function rowCommands(dataset: OpenDataset, place: number): Command[] {
  const row = dataset.picks.row(place);
  return [
    { label: 'Insert Data Row Above', icon: 'ti-row-insert-top', run: () => insertRow(dataset, row) },
    { label: 'Insert Data Row Below', icon: 'ti-row-insert-bottom', run: () => insertRow(dataset, row, 1) },
    { label: 'Delete Data Row', icon: 'ti-row-remove', run: () => deleteRow(dataset, row) },
  ];
}

/** What can be done to a variable, and beside it; the column of row numbers has none. */
function variableCommands(dataset: OpenDataset, name: string | undefined, deleteLabel: string): Command[] {
  const variable = dataset.picks.variable(name ?? '');
  const inserts = (Object.keys(newVariables) as NewVariable[]).flatMap((kind, at): Command[] => {
    const label = `Insert New ${kind} Variable`;
    const beside = () => insertVariable(dataset, kind, (names) => names.indexOf(variable.next() ?? ''));
    return [
      { label, icon: variableIcons[kind], begins: !at, run: beside },
      { label: `${label} at End`, icon: variableIcons[kind], run: () => insertVariable(dataset, kind) },
    ];
  });
  if (name === undefined) return inserts;

  const convert = (to: Parameters<typeof convertVariable>[2]) => () =>
    changeVariable(dataset, variable, (...place) => convertVariable(...place, to));
  return [
    {
      label: 'Add Factor Level',
      icon: 'ti-list',
      begins: true,
      run: () => addFactorLevel(dataset, variable),
    },
    { label: 'Make Factor', icon: variableIcons.Factor, run: convert('Factor') },
    { label: 'Make Character', icon: variableIcons.Character, run: convert('String') },
    { label: 'Make Numeric', icon: variableIcons.Numeric, run: convert('Numeric') },
    ...inserts,
    {
      label: deleteLabel,
      icon: 'ti-column-remove',
      begins: true,
      run: () => deleteVariable(dataset, variable),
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
  await command.run();
}

/** Opens the menu of the cell under the pointer, which becomes the current one, or that of the place without cells. */
function attach(
  pane: HTMLElement,
  dataset: OpenDataset,
  grid: SlickGrid,
  commandsAt: (row: number, cell: number) => Command[],
  commandsBeside: (target: Element) => Command[] = () => [],
) {
  attachContextMenu(pane, (target): MenuItem[] => {
    const at = grid.getCellFromEvent({ target } as unknown as Event);
    // The grid itself would forget what was typed.
    commitEdit();
    if (at) grid.setActiveCell(at.row, Math.max(1, at.cell));
    // The menu gives the keyboard back to where it was, and the editor is gone.
    grid.focus();
    const commands = at ? commandsAt(at.row, at.cell) : commandsBeside(target);
    return commands.map((command) => ({
      ...command,
      action: () => runCommand(dataset, command),
    }));
  });
}

export function addDatagridContextMenu(dataset: OpenDataset) {
  const { dataPane, dataGrid, rows, picks } = dataset;
  const first = {
    label: 'Insert Data Row',
    icon: 'ti-row-insert-bottom',
    run: () => insertRow(dataset, picks.row(0)),
  };
  const columnCommands = (column?: Column) =>
    variableCommands(dataset, column?.params?.variable, 'Delete Column');
  attach(
    dataPane,
    dataset,
    dataGrid,
    (row, cell) => [...rowCommands(dataset, row), ...columnCommands(dataGrid.getColumns()[cell])],
    (target) => {
      const header = target.closest<HTMLElement>('.slick-header-column');
      if (header)
        return columnCommands(dataGrid.getColumns().find(({ id }) => `${id}` === header.dataset.id));
      return rows.length ? [] : [first];
    },
  );
}

export function addVargridContextMenu(dataset: OpenDataset, grid: SlickGrid) {
  const nameAt = (row: number) => dataset.columns[row] && nameOf(dataset.columns[row]);
  attach(dataset.variablePane, dataset, grid, (row) =>
    variableCommands(dataset, nameAt(row), 'Delete Variable'),
  );
}
