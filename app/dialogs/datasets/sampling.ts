/** What the dialogs that draw rows at random have in common. */
import { dstVariable, inputSpinner, newDataset, r, rString } from '../base';
import { splitRows } from '../base/splitRows';

export const seed = (label = 'Set seed', required = true) =>
  inputSpinner({ label, required, min: 0, max: 9999999, whole: true, value: 12345 });

/** The variable whose values are the classes to draw from. */
export const classVariable = (label: string) =>
  dstVariable({ label, filter: 'String|Numeric|Logical|Ordinal|Nominal', required: true });

export const trainingAndTest = () => ({
  traindataset: newDataset('Enter the name of the training dataset', 'traindata'),
  testdataset: newDataset('Enter the name of the test dataset', 'testdata'),
  split: inputSpinner({
    label: 'Enter the split percentage',
    required: true,
    min: 0,
    max: 100,
    step: 1,
    value: 80,
  }),
});

/**
 * Splits a dataset into the rows that the R expression `draw` gives, and all others. The training dataset shows last: the
 * next model is fitted to it.
 */
export const splitDataset = (
  dataset: string,
  { traindataset, testdataset, seed }: { traindataset: string; testdataset: string; seed: string },
  draw: string,
) => r`
  ${splitRows({ dataset, training: traindataset, test: testdataset, seed, draw })}
  KivoLoadRefresh(${rString(testdataset)})
  KivoLoadRefresh(${rString(traindataset)})
`;
