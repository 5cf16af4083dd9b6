import type { ColumnProperties } from '../../shared/backend';
import { rString } from '../../shared/rText';
import { send } from '../host';
import { chosen, openDatasets } from './openDatasets';

/**
 * The dataset in use: the one that a shown dialog was reopened with, else the one whose tab is chosen.
 */
export function getActiveDataset(): string | undefined {
  return document.querySelector('.modal.show')?.getAttribute('dataset') ?? chosen.name;
}

/** The open datasets, in the order they were opened. */
export function getAllDatasets(): string[] {
  return [...openDatasets.keys()];
}

/** The variables of a dataset as R last described them; nothing when it has no tab. */
export function getColumns(dataset: string | undefined): ColumnProperties[] | undefined {
  return dataset === undefined ? undefined : openDatasets.get(dataset)?.columns;
}

/** The variable names of the active dataset. */
export function getActiveVariables(): string[] {
  return (getColumns(getActiveDataset()) ?? []).map((column) => column.Name[0] ?? '');
}

/** Asks R whether the active dataset is split, and which of the open ones are gone. */
export function checkActiveDataset() {
  const datasetName = getActiveDataset();
  if (datasetName === undefined) return;
  void send('fillControl', {
    element_id: 'splitmode',
    cmd: `KivoGetDatasetSplitInfo (${rString(datasetName)})`,
    datasetName,
  });
  const names = getAllDatasets().map((name) => rString(name));
  void send('fillControl', {
    element_id: 'isDSnull',
    cmd: `Filter(function(name) KivoCheckNullDataset(name) == -1, c(${names}))`,
  });
}

/** True when no dataset is active, or none of its cells seen so far holds a value. */
export function isDatasetEmpty(): boolean {
  const dataset = openDatasets.get(getActiveDataset() ?? '');
  return !dataset?.rows.hasValues();
}
