import type { FilledControl } from '../../shared/backend';
import { rString } from '../../shared/rText';
import { openDatasets } from '../datasets/openDatasets';
import { send } from '../host';

const element_id = 'unsavedDatasets';
let found = (_names: string[]) => {};

/** Takes R's answer; gives whether it was one. */
export function tellUnsaved(filled: FilledControl) {
  if (filled.element_id !== element_id) return false;
  found(filled.content as string[]);
  return true;
}

/** The datasets that hold what no file has. While R is busy and can't tell, all that hold anything count. */
export function findUnsavedDatasets(): Promise<string[]> {
  return new Promise((resolve) => {
    found = resolve;
    const open = [...openDatasets.values()];
    void send('fillControl', {
      element_id,
      cmd: `KivoUnsavedDatasets(c(${open.map(({ name }) => rString(name))}))`,
    });
    const mayBe = open.filter(({ rows }) => rows.hasValues()).map(({ name }) => name);
    setTimeout(resolve, 1500, mayBe);
  });
}
