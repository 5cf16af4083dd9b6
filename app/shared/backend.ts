/**
 * The records that travel between the workbench and the backend program; the names are the wire's. Pictures
 * are files that the backend makes in the folder named by KIVORA_PLOTS in its environment.
 */

/** Asks the backend to run R or Python text. */
export interface RunRequest {
  cmd?: string;
  eval?: boolean | string;
  datasetName?: string;
  parent_id?: string;
  output_id?: string;
  splitIgnore?: 'TRUE' | 'FALSE';
  echo?: 'TRUE' | 'FALSE';
  echoInline?: 'TRUE' | 'FALSE';
  imagesType?: 'svg';
  plotHeight?: number | null;
  plotWidth?: number | null;
  numExpr?: number;
  startPosition?: number;
  endPosition?: number;
  jumpCursor?: boolean;
  /** How many characters of printed text fit in a line of the results. */
  textWidth?: number;
  log_command?: boolean;
}

/** How a text file of columns is written. */
export interface CsvOptions {
  csvHeader: 'TRUE' | 'FALSE';
  csv_sep: string;
  /** The decimal character. */
  delim: string;
}

/** Asks the backend to open a dataset file. */
export interface OpenRequest extends Partial<CsvOptions> {
  file_path: string;
  datasetName: string;
  /** The worksheet's name, just as the workbook has it. */
  wsName?: string;
  encoding?: string;
  cgid?: string;
}

/** Asks for the value of an R expression, to fill the page element `element_id`. */
export interface FillRequest {
  element_id: string;
  cmd: string;
  /** The dataset that the expression is about; comes back with the answer. */
  datasetName?: string;
}

export interface RowsRequest {
  datasetName: string;
  fromrowidx: number;
  torowidx: number;
}

/** One variable of a dataset. Each field is a list, as R sends it; the first element counts. */
export interface ColumnProperties {
  Name: string[];
  Type: string[];
  ColClass: string[];
  Measure: string[];
  Levels?: string[];
}

export interface ColumnsMessage {
  name: string;
  cols: ColumnProperties[];
  /** The dataset's file could not be written back as it was, so saving it asks for a new one. */
  needsSaveAs?: boolean;
  /** It began blank, and the grid pads it with empty cells to type into. */
  blank?: boolean;
}

/** Rows of a dataset; `df` begins with a header row unless the dataset has exactly one column. */
export interface DataPage {
  message: ColumnsMessage & { df?: string[][]; fromidx: number; rowcount: number };
}

export interface FilledControl {
  element_id: string;
  content: unknown;
  datasetName?: string;
}

/** Something to draw into the output area of a result group. */
export interface OutputItem {
  parent_id?: string | null;
  output_id?: string | null;
  /**
   * "text" (what R printed) and any unknown type show `message` as text, "array" a list of text lines,
   * "echo" the R text that ran, "message", "warning" and "error" the text of such a condition,
   * "html" markup, "table" rows of cell texts with the header first, "svg" and "png" the path of a file.
   */
  type: string;
  message: unknown;
  caption?: string;
  /** The text begins with the unfinished last line of the text before it, and takes its place. */
  continues?: boolean;
  /** Why a file could not be opened. */
  error?: string;
}

export interface SyntaxMessage {
  parent_id?: string | null;
  message: string;
  name: string;
}

export interface DoneMessage {
  cmd?: string;
  output_id?: string | null;
}

export interface WorksheetsMessage {
  datasetName: string;
  cmd: OpenRequest;
  message: string[];
}
