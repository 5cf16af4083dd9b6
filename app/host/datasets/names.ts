import { basename } from 'node:path';
import { isName } from '../../shared/rText';

/** The dataset name for a file: what R takes as a name, made from the file's own. */
export function datasetName(path: string) {
  const file = basename(path);
  const end = file.lastIndexOf('.');
  const name = cleanName(end < 0 ? file : file.slice(0, end));
  return isName(name) ? name : `X${name}`;
}

/** The dataset name for one sheet of a workbook. */
export const sheetDatasetName = (workbook: string, sheet: string) => `${workbook}_${cleanName(sheet)}`;

const cleanName = (text: string) => text.replace(/[. ()]/g, '').replace(/[^A-Za-z0-9]+/g, '_');
