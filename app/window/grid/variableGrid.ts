import type { Column, SlickGrid } from 'slickgrid';
import type { ColumnProperties } from '../../shared/backend';
import { classIcon, nameOf } from '../datasets/columns';
import type { OpenDataset } from '../datasets/openDatasets';
import { addVargridContextMenu } from './contextMenus';
import { renameVariable } from './edits';
import { editLevels } from './levelBoxes';
import { makeGrid, numberColumn } from './makeGrid';
import { TextEditor } from './textEditor';

/** More would not be seen in a cell. */
const levelsShown = 50;

const describe = (column: ColumnProperties): string[] => [
  nameOf(column),
  column.ColClass.join(', '),
  column.Type.join(', '),
  column.Measure.join(', '),
  (column.Levels ?? []).slice(0, levelsShown).join(', '),
];

/** The grid with one row for each variable. It always shows what R last said, so a refused name is not left. */
export function makeVariableGrid(dataset: OpenDataset): SlickGrid {
  const data = {
    getLength: () => dataset.columns.length,
    getItem: (row: number) => dataset.columns[row] && describe(dataset.columns[row]),
    getItemMetadata: () => null,
  };
  const nameWithIcon = (row: number, _cell: number, name: string) => {
    const text = document.createElement('span');
    text.append(classIcon(dataset.columns[row] as ColumnProperties), name);
    return text;
  };
  const columns: Column[] = [
    numberColumn,
    { id: 0, field: '0', name: 'Name', width: 150, editor: TextEditor, formatter: nameWithIcon },
    { id: 1, field: '1', name: 'Class', width: 110 },
    { id: 2, field: '2', name: 'Type', width: 80 },
    { id: 3, field: '3', name: 'Measure', width: 80 },
    { id: 4, field: '4', name: 'Levels', width: 190, editor: TextEditor },
  ];

  const grid = makeGrid(
    dataset.variablePane,
    `Variables of ${dataset.name}`,
    data,
    columns,
    ([name], _column, edit) => {
      const typed = edit.serializedValue.trim();
      if (typed) renameVariable(dataset, dataset.picks.variable(name ?? ''), typed);
    },
  );
  grid.onBeforeEditCell.subscribe((_event, { item, column }) => {
    if (column.name !== 'Levels') return true;
    void editLevels(dataset, dataset.picks.variable(item[0]));
    return false;
  });
  addVargridContextMenu(dataset, grid);
  return grid;
}
