import type { Entry } from '../shared/menu';

/** A dialog's ribbon entry, and the way to its module. */
interface ListedDialog {
  entry: Entry & { modal: string };
  load(): Promise<Record<string, unknown>>;
}

/** Every dialog by the path that menu files name it with. The build writes this list from the dialogs. */
export const dialogs: Record<string, ListedDialog> = {};
