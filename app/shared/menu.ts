/** How the ribbon shows a dialog, or a button that a menu file defines itself. */
export interface Entry {
  name: string;
  /** An icon class, such as "ti-table". */
  icon: string;
  /** The dialog that the button opens. */
  modal?: string;
  /** Only `false` lets the dialog open without a dataset that holds something. */
  datasetRequired?: unknown;
  /** Beside no `modal`: the call that the button makes instead, such as `saveDataset()`. */
  onclick?: string;
  /** Beside `onclick`: the dialog that the call opens. */
  modal_id?: string;
  description?: string;
}

/** A drop-down of dialogs, each named by its module path. */
export interface Group {
  name: string;
  icon: string;
  children: string[];
}

export interface Chapter {
  /** The id of the chapter's page; no blanks. */
  tab: string;
  name?: string;
  icon?: string;
  buttons?: (string | Entry | Group)[];
}

/** A menu file. */
export interface MenuRecord {
  menu: Chapter[];
}

export type Button = NonNullable<Chapter['buttons']>[number];

/** A dialog in a file of its own that the person has installed. */
interface InstalledDialog {
  /** Where the page finds the module. */
  address: string;
  entry: Entry;
}

/** What the ribbon shows. */
export interface Ribbon extends MenuRecord {
  /** By module path; every other path names a dialog of the program. */
  installed: Record<string, InstalledDialog>;
}

/** What the Dialog Marketplace shows of a dialog in a file of its own. */
export interface DialogCard extends Entry {
  /** The dialog's id, as far as its text tells. */
  modal: string;
  /** The folder or repository that it comes from. */
  from: string;
}

/** A chapter of the Dialog Marketplace. Dialogs of the program have no card: the window knows them. */
export interface Shelf {
  tab: string;
  name: string;
  dialogs: { path: string; installed: boolean; card?: DialogCard }[];
}

export interface Marketplace {
  shelves: Shelf[];
  /** The folder for the person's own dialogs, once they have chosen one. */
  folder?: string;
  /** Those that have not been fetched have no dialogs yet; `path` names one. */
  repositories: { path: string; repo: string; fetched: boolean }[];
}

export interface Repository {
  repo: string;
  branch: string;
  username: string;
  password: string;
  ssh_key: string;
}

export interface DialogUpload {
  /** Of the file. */
  name: string;
  text: string;
  chapter: Pick<Chapter, 'tab' | 'name'>;
  /** The ids that other dialogs have. */
  taken: string[];
}

/** Dialogs that others wrote may name icons of other families. */
export const knownIcon = (icon = '') => (/^ti-[\w-]+$/.test(icon) ? icon : 'ti-puzzle');
