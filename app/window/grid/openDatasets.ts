import type { ColumnProperties } from '../../shared/backend';

/** A dataset that has a tab. */
export interface OpenDataset {
  name: string;
  columns: ColumnProperties[];
  /** Whether a cell of the rows seen so far holds anything. */
  hasValues(): boolean;
}

/** By name, in the order they were opened. */
export const openDatasets = new Map<string, OpenDataset>();

/** The dataset whose tab is chosen. */
export const chosen: { name?: string } = {};
