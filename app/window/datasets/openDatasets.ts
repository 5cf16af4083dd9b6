import type { SlickGrid } from 'slickgrid';
import type { ColumnProperties } from '../../shared/backend';
import type { Picks } from './picks';
import type { RowModel } from './rowModel';

/** A dataset that has a tab. */
export interface OpenDataset {
  name: string;
  /** It is a sheet: the grid pads it with empty cells to type into. */
  blank: boolean;
  columns: ColumnProperties[];
  /** Of a sheet: its variables as dialogs see them, without the padding. */
  analysed?: ColumnProperties[] | null;
  /** The number that these columns have in R. */
  layout?: number;
  /** The variables by which it is split. */
  split: string[];
  /** The version that R last spoke of, unless the dataset was edited since; that of the rows follows once they have come. */
  version?: number;
  rows: RowModel;
  picks: Picks;
  tab: HTMLElement;
  dataPane: HTMLElement;
  variablePane: HTMLElement;
  dataGrid: SlickGrid;
  /** Made when the variable view is first shown. */
  variableGrid?: SlickGrid;
}

/** By name, in the order they were opened. */
export const openDatasets = new Map<string, OpenDataset>();

/** The dataset whose tab is chosen, and the view that is shown of every dataset. */
export const chosen: { name?: string; variables: boolean } = { variables: false };

export const chosenDataset = () => openDatasets.get(chosen.name ?? '');

/** The grid of a dataset that the chosen view has. */
export const gridInView = ({ dataGrid, variableGrid }: OpenDataset) =>
  (chosen.variables && variableGrid) || dataGrid;
