import { firstFree, nameInR } from '../../shared/names';
import { nameOf } from '../datasets/columns';
import type { OpenDataset } from '../datasets/openDatasets';
import type { Picked } from '../datasets/picks';
import { showNotice } from '../frame/notices';
import * as calls from './editCalls';
import { sendCommand } from './sendEdit';

// What the grid has R do to the rows and variables that a person has picked. The code names them as R will by then.

/** Tells that nobody knows any more what the person meant. */
export const sayChanged = () =>
  showNotice('The dataset has changed meanwhile. Please look where this belongs now, and repeat it.');

/** Where R will find what was picked; nothing, and a word about it, when any of it is gone. */
function find<Place>(picks: Picked<Place>[]): Place[] | undefined {
  const places = picks.flatMap((pick) => pick.next() ?? []);
  if (places.length === picks.length) return places;
  sayChanged();
  return undefined;
}

/** Changes cells; `call` writes the code for the places of their rows and the names of their variables. */
export function changeCells(
  dataset: OpenDataset,
  rows: Picked<number>[],
  variables: Picked<string>[],
  call: (rows: number[], variables: string[]) => string,
) {
  const places = find(rows);
  const names = places && find(variables);
  if (names) void sendCommand(dataset, call(places, names), dataset.picks.order);
}

/** Inserts a row above the picked one or, with 1, below it. */
export function insertRow(dataset: OpenDataset, picked: Picked<number>, below: 0 | 1 = 0) {
  const [place] = find([picked]) ?? [];
  if (place === undefined) return;
  const { name, picks, columns } = dataset;
  const row = place + below;
  picks.note({ row, by: 1 });
  void sendCommand(dataset, calls.insertRow(name, row, columns.length), picks.order);
}

export function deleteRow(dataset: OpenDataset, picked: Picked<number>) {
  const [row] = find([picked]) ?? [];
  if (row === undefined) return;
  const { name, picks } = dataset;
  picks.note({ row, by: -1 });
  void sendCommand(dataset, calls.deleteRow(name, row), picks.order);
}

const namesInR = ({ picks, columns }: OpenDataset) => picks.names(columns.map(nameOf));

/** Inserts a variable before the one that `place` finds among the names, or behind them all. */
export function insertVariable(
  dataset: OpenDataset,
  kind: calls.NewVariable,
  place = (names: string[]) => names.length,
) {
  const names = namesInR(dataset);
  const to = firstFree('newVariable', names);
  const at = Math.max(0, place(names));
  dataset.picks.note({ to, at });
  void sendCommand(dataset, calls.insertVariable(dataset.name, to, kind, at + 1));
}

/** Does something to a variable. */
export function changeVariable(
  dataset: OpenDataset,
  picked: Picked<string>,
  call: (dataset: string, variable: string) => string,
) {
  const [variable] = find([picked]) ?? [];
  if (variable !== undefined) void sendCommand(dataset, call(dataset.name, variable));
}

export function renameVariable(dataset: OpenDataset, picked: Picked<string>, typed: string) {
  changeVariable(dataset, picked, (name, from) => {
    const others = namesInR(dataset).filter((other) => other !== from);
    dataset.picks.note({ from, to: nameInR(typed, others) });
    return calls.renameVariable(name, from, typed);
  });
}

export function deleteVariable(dataset: OpenDataset, picked: Picked<string>) {
  changeVariable(dataset, picked, (name, from) => {
    dataset.picks.note({ from });
    return calls.deleteVariable(name, from);
  });
}
