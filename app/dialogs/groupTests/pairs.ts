import { columnsOf, rCall } from '../base';
import { completeRows, rowsUsed } from '../base/results';

/** R text of notes on the rows of a test that compares measurements of the same subjects. */
export const aboutRows = (dataset: string, measurements: string[]) =>
  rCall(
    'c',
    rowsUsed(completeRows(dataset, measurements), dataset),
    `KivoLongNote(${columnsOf(dataset, measurements)})`,
  );
