import { extname, sep } from 'node:path';
import type { OpenRequest } from '../../shared/backend';

/** Where a dataset of the grid came from, and so what saving it means. */
export interface DatasetInfo {
  datasetname: string;
  /** The file it was read from, or its own name when it lives in memory only. */
  filename: string;
  /** The file's last extension, such as "CSV"; "MEMORY" when saving asks for a new file. */
  filetype: string;
  /** The worksheet it was read from, if it was one of several. */
  sheetname: string;
  /** What R was asked when it read the file. */
  request?: OpenRequest;
  /** What else the file holds, which would be lost if the dataset were written back. */
  lost?: string[];
}

export function fileDataset(datasetname: string, filename: string): DatasetInfo {
  const type = fileType(filename);
  // A DAT file has no form of its own that it could be written in.
  return { datasetname, filename, filetype: type === 'DAT' ? 'MEMORY' : type, sheetname: '' };
}

export function memoryDataset(datasetname: string): DatasetInfo {
  return { datasetname, filename: datasetname, filetype: 'MEMORY', sheetname: '' };
}

/** "CSV" for "sales.csv"; "GZ" for "sales.csv.gz". */
export const fileType = (path: string) => extname(path).slice(1).toUpperCase();

/** As people write it in R, where a backslash means something else. */
export const pathInR = (path: string) => path.replaceAll(sep, '/');
