/** What someone chooses in a control; see `fillIn` in tests/fillIn.ts for those that take more than a name. */
export type Given =
  string | number | boolean | string[] | Record<string, unknown> | Record<string, unknown>[];

/** One way to use a dialog, and what must come out. */
export interface Case {
  /**
   * R code that makes the dataset, in its first line, and whatever else is needed: `cars <- head(mtcars, 9)`. Or just
   * the name of a dataset that comes with R.
   */
  data?: string;
  /** By the names that the dialog's code uses; all others stay as they are when the dialog opens. */
  values?: Record<string, Given>;
  /** Part of the question that comes before the run; it is answered with Ok. */
  asks?: string;
  /** Part of the R text that is written. */
  writes?: string;
  /** Texts that the results contain, blanks and line ends apart. */
  shows?: string | string[];
  /** How many pictures the results hold. */
  pictures?: number;
  /** Datasets that the grid shows afterwards: rows and variables. */
  makes?: Record<string, [rows: number, variables: number]>;
  /** An R expression that is true afterwards. */
  holds?: string;
  /** Part of the one error that is expected, from R or from the dialog that refuses to run. */
  fails?: string;
}

/** The cases of a folder's dialogs, by dialog id. */
export type Cases = Record<string, Case[]>;
