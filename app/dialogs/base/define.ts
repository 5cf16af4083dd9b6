import type { baseElement, DialogConfig, FillCommands } from '../../controls/control';
import type { ColumnProperties } from '../../shared/backend';

/** Notes a control of a dialog under its key, in the order of the page, and what R fills it with at first. */
export type Add = (key: string, control: baseElement, fill?: FillCommands[string]) => void;

/** A control where it stands in a definition. `Values` is what the dialog's code gets from it, by name. */
export interface Piece<Values = unknown> {
  make(config: DialogConfig, key: string, add: Add): Pick<baseElement, 'content'>;
  /** Only there for its type. */
  readonly values?: Values;
}

/** A piece that is named by its key. */
export type Named<Value> = Piece<{ '': Value }>;

export type Page = Record<string, Piece>;

/** All members of a union in one. */
export type Together<Union> = (Union extends unknown ? (one: Union) => void : never) extends (
  all: infer All,
) => void
  ? All
  : never;

/** The values that the controls of a page give. */
export type ValuesOf<P extends Page> = Together<
  {
    [Key in keyof P]: P[Key] extends Piece<infer Values>
      ? { [Name in keyof Values as Name extends '' ? Key : Name]: Values[Name] }
      : never;
  }[keyof P]
>;

/** What a dialog's code may need beside the values of its controls. */
export interface Context {
  /** The name of the dataset that the dialog works on. */
  dataset: string;
  columns: ColumnProperties[];
  /** What the R text of a chart ends with. */
  plotTheme: string;
}

/** Names that a run gives, each as it reads; or R text whose value they are, where only R can tell. */
type Names = string[] | string;

/** What a run makes. */
export interface Made {
  datasets?: Names;
  variables?: Names;
  /** The dataset that gets the variables, where it is not the one that the dialog works on. */
  owner?: string;
}

export interface Help {
  /** The dialog's title unless given. */
  title?: string;
  /** A call such as "help(log, package=base)"; it gets a button of its own. */
  r?: string;
  /** Markdown. */
  body: string;
}

export interface Definition<Values = never> {
  id: string;
  /** Heads the dialog and its results. */
  title: string;
  /** How the ribbon shows the dialog. */
  name: string;
  icon: string;
  description?: string;
  /** `false`: opens also without a dataset that holds something. */
  datasetRequired?: boolean;
  /** `false`: runs once on the whole dataset although a split is set. */
  splitProcessing?: boolean;
  head?: Page;
  /** The only column, or a left and a right one. */
  page?: Page;
  left?: Page;
  right?: Page;
  bottom?: Page;
  /** Of the left and the right column, in twelfths. */
  widths?: [left: number, right: number];
  /** The keys that are checked before all others, where that is not the order of the page. */
  checkFirst?: string[];
  /** Finds out first what takes time; throws `CannotRun` when there is no going on. */
  before?(values: Values): Promise<void>;
  /** The dialog's R text, or several that run one after the other and show their results apart. */
  code?(values: Values, context: Context, typed: string): string | string[];
  /**
   * R code about the rows of the dataset, as people have typed it. R reads it before the run: `code` gets it as it is meant,
   * or the dialog says why it can't be.
   */
  typed?(values: Values, context: Context): string;
  /**
   * The names that the dialog puts together for what it makes. Where one is taken, the person is asked before the run. A
   * box in which a whole name is typed asks by itself; see its option `overwrite`.
   */
  makes?(values: Values, context: Context): Made;
  /** Gives the dialog a Save button, which calls this. */
  save?(values: Values): unknown;
  help?: Help;
}

type Nothing = Record<never, never>;

/** A dialog of the program, from its controls to its R text. */
export const defineDialog = <
  Head extends Page = Nothing,
  Only extends Page = Nothing,
  Left extends Page = Nothing,
  Right extends Page = Nothing,
  Bottom extends Page = Nothing,
>(
  definition: Definition<ValuesOf<Head & Only & Left & Right & Bottom>> & {
    head?: Head;
    page?: Only;
    left?: Left;
    right?: Right;
    bottom?: Bottom;
  },
): Definition => definition;

export const isDefinition = (found: unknown): found is Definition =>
  typeof found === 'object' && found !== null && 'id' in found && 'title' in found;

/** Thrown by a dialog's code that cannot do what was asked; the dialog says why and stays open. */
export class CannotRun extends Error {
  constructor(
    readonly title: string,
    message: string,
  ) {
    super(message);
  }
}
