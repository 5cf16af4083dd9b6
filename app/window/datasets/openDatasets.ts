import type { SlickGrid } from 'slickgrid';
import type { ColumnProperties } from '../../shared/backend';
import type { RowModel } from './rowModel';

/** A dataset that has a tab. */
export interface OpenDataset {
  name: string;
  /** It began blank: the grid pads it with empty cells to type into, which dialogs shall not see. */
  blank: boolean;
  columns: ColumnProperties[];
  rows: RowModel;
  tab: HTMLElement;
  dataPane: HTMLElement;
  variablePane: HTMLElement;
  dataGrid: SlickGrid;
  /** Made when the variable view is first shown. */
  variableGrid?: SlickGrid;
  /** How many data pages have been asked for and not yet come. */
  pagesDue: number;
  /** Called when no page is due any more. */
  waiting: (() => void)[];
}

/** By name, in the order they were opened. */
export const openDatasets = new Map<string, OpenDataset>();

/** The dataset whose tab is chosen, and the view that is shown of every dataset. */
export const chosen: { name?: string; variables: boolean } = { variables: false };
