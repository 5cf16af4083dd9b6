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
