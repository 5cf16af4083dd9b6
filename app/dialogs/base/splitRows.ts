import { CannotRun } from './define';
import { r, when } from './rCode';

interface Split {
  dataset: string;
  /** The names of the new datasets. */
  training: string;
  test: string;
  seed: string;
  /** An R expression that gives the numbers of the rows for the training dataset. */
  draw: string;
}

/** R text that makes a training dataset of the rows drawn and a test dataset of all others. */
export function splitRows({ dataset, training, test, seed, draw }: Split) {
  if (training === test)
    throw new CannotRun(
      'Two datasets of one name',
      'Give the training and the test dataset different names.',
    );
  const parts = [
    `${training} <- ${dataset}[KivoRows, , drop = FALSE]`,
    `${test} <- ${dataset}[setdiff(seq_len(nrow(${dataset})), KivoRows), , drop = FALSE]`,
  ];
  // The part that replaces the dataset itself comes last.
  if (training === dataset) parts.reverse();
  return r`
    ${when(seed, `set.seed(${seed})`)}
    KivoRows <- ${draw}
    ${parts.join('\n')}
    rm(KivoRows)`;
}
