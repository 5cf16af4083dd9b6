import { readFile, stat } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import type { RunRequest } from '../../shared/backend';
import { changeBkslashToFrwdslash, isNonASCIIcharPresent } from '../../shared/paths';
import { rString } from '../../shared/rText';
import { replaceFile } from '../../shell/host/files';
import { saveFilters } from './fileTypes';
import type { DatasetOpening, FileServices } from './opening';
import { type DatasetInfo, fileType, memoryDataset } from './registry';
import { hasWritePermission } from './writePermission';

/** Has R write datasets to files. */
export class DatasetSaving {
  constructor(
    private readonly services: FileServices,
    private readonly opening: DatasetOpening,
  ) {}

  /** Writes a dataset back to the file it came from, if that can be done. */
  async save(name: string) {
    const { loaded, session, window } = this.services;
    const info = loaded.get(name);
    if (!info || info.filetype === 'MEMORY') return this.saveAs(name);
    const [complaint] = await session.runForHost(saveRequest('KivosaveDataset', info));
    if (complaint) await window.showError(complaint.message, complaint.error);
    else window.tell('showNotice', { message: `Saved ${info.filename}` });
  }

  /** Writes a dataset to a file that the person picks, and shows it as that file from then on. */
  async saveAs(name: string) {
    const { window, loaded, session, temporary } = this.services;
    const picker = { kind: 'save', title: 'Save As', filters: saveFilters, fileName: name } as const;
    const path = await window.ask('pickPath', picker);
    if (path === null) return;
    if (!(await hasWritePermission(dirname(path)))) {
      const advice =
        "You don't have permission to save in this location. Try saving the file in another location";
      return window.showError('No write permission', `${path}\n${advice}`);
    }
    // Not every writer of R takes such a path.
    const through = isNonASCIIcharPresent(path) ? join(temporary, 'kivodata') : path;
    const filename = changeBkslashToFrwdslash(through);
    const info = loaded.get(name) ?? memoryDataset(name);
    const before = await identity(through);
    window.tell('showBusy');
    const [complaint] = await session.runForHost(
      saveRequest(
        'KivosaveAsDataset',
        { ...info, filename, filetype: fileType(path) },
        info.filetype === 'MEMORY',
      ),
    );
    window.tell('hideBusy');
    try {
      if (complaint) throw new Error(complaint.error);
      if ((await identity(through)) === before) throw new Error('R wrote no file.');
      if (through !== path) await replaceFile(path, await readFile(through));
    } catch (error) {
      const advice = 'Try saving it again with a different name in a different location.';
      return window.showError('SaveAs failed', `${(error as Error).message}\n${advice}`);
    }
    await this.opening.openDataFile(path, name);
  }
}

/** Tells two files apart that stood under the same path one after the other. */
async function identity(path: string) {
  const found = await stat(path).catch(() => undefined);
  return found && `${found.ino} ${found.mtimeMs}`;
}

function saveRequest(
  call: 'KivosaveDataset' | 'KivosaveAsDataset',
  { filename, filetype, sheetname, datasetname }: DatasetInfo,
  processit?: boolean,
): RunRequest {
  const sheet =
    filetype === 'XLS' || filetype === 'XLSX' ? ` newWorksheetName = ${rString(sheetname || 'Sheet1')},` : '';
  const process = processit === undefined ? '' : `, processit=${processit ? 'TRUE' : 'FALSE'}`;
  return {
    cmd:
      `${call}(fullpathfilename=${rString(filename)},filetype=${rString(filetype)},${sheet}` +
      ` dataSetNameOrIndex=${rString(datasetname)}${process})`,
    eval: true,
    datasetName: datasetname,
    splitIgnore: 'TRUE',
    echo: 'FALSE',
  };
}
