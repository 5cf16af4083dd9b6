/**
 * What the ribbon knows of a dialog. The build lists all of them (`app/dialogs/index.ts`); nothing else of a
 * dialog is loaded before someone opens it.
 */
export interface DialogEntry {
  /** How the menu file names it, such as "./dialogs/datasets/mergeDatasets". */
  path: string;
  /** The id of its page, which the ribbon's button carries as `data-modal`. */
  id: string;
  name: string;
  /** An icon class, such as "ti-git-merge". */
  icon: string;
  description?: string;
}

/** Opens a dialog by its path, after the check for an active dataset if it needs one. */
export type OpenDialog = (path: string) => Promise<void>;
