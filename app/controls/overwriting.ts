/** The question before a run takes a name that an open dataset has, or a variable. Every such name comes by here. */
import { showBox } from '../shell/page/boxes';
import { getActiveDataset, getAllDatasets, getColumns } from '../window/datasets/active';

/** Raised when the user keeps what the run would have overwritten. */
export class OverwriteException extends Error {}

type Kind = 'dataset' | 'variable';

/** `owner` is the dataset that the variables belong to. */
export const takenNames = (kind: Kind, owner = getActiveDataset()) =>
  kind === 'dataset' ? getAllDatasets() : (getColumns(owner) ?? []).map(({ Name }) => Name[0] ?? '');

export async function askToOverwrite(kind: Kind, names: string[], owner?: string) {
  const taken = takenNames(kind, owner);
  const lost = names.filter((name) => taken.includes(name));
  if (!lost.length) return;
  const message = `You are going to overwrite ${kind}${lost.length > 1 ? 's' : ''}: ${lost.join(', ')}`;
  const { button } = await showBox({
    kind: 'question',
    title: 'Overwrite Alert',
    message,
    buttons: ['Ok', 'Cancel'],
  });
  if (button !== 'Ok') throw new OverwriteException(message);
}
