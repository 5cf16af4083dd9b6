import { copyFile } from 'node:fs/promises';
import { dirname, extname, join } from 'node:path';
import type { ColumnsMessage, OpenRequest, WorksheetsMessage } from '../../shared/backend';
import { changeBkslashToFrwdslash, hasValidPathchars } from '../../shared/paths';
import type { BackendSession } from '../backend/session';
import type { Log } from '../log';
import type { MainWindow } from '../mainWindow';
import { getAppConfigFromFile } from '../settings';
import type { Store } from '../store';
import { rDataWarning, unsupportedPath } from './boxTexts';
import { firstLines } from './firstLines';
import { datasetName, sheetDatasetName } from './names';
import { type DatasetInfo, fileDataset, fileType, type LoadedDatasets, memoryDataset } from './registry';
import { hasWritePermission } from './writePermission';

/** A file that R was asked to open and has not shown yet. */
interface Opening {
  request: OpenRequest;
  info: DatasetInfo;
  /** An open dataset, named otherwise, that goes when this one has come. */
  insteadOf?: string;
}

/** The backend's answer to a file that it could not open. */
export interface OpenFailure {
  message: string;
  error: string;
  filepath: string;
  filetype: string;
}

export interface FileServices {
  window: MainWindow;
  session: Pick<BackendSession, 'write' | 'runForHost' | 'running'>;
  settings: Store;
  loaded: LoadedDatasets;
  log: Log;
  /** A folder of this run alone. */
  temporary: string;
}

const encodedTypes = ['SPSS', 'SAV', 'SAS7BDAT', 'DTA'];

/** What our own CSV files look like. */
const ownCsv = { csvHeader: 'TRUE', csv_sep: ',', delim: '.' } as const;

/** Opens dataset files. An open dataset gives way only when the one that replaces it has arrived. */
export class DatasetOpening {
  /** By the result group of the opening. */
  readonly #pending = new Map<string, Opening>();
  /** The one that R is answering. */
  #arriving?: Opening;

  constructor(private readonly services: FileServices) {}

  /** Opens a file; one that was just saved takes the place of the dataset it was saved from. */
  async openDataFile(path: string, savedFrom?: string) {
    const { window } = this.services;
    const name = datasetName(path);
    const type = fileType(path);
    if (!(await this.#agreesToOpen(name, type, savedFrom))) return;
    const hasOptions = type === 'CSV' || type === 'DAT';
    const ask = async () => window.ask('chooseCsvOptions', { firstLines: await firstLines(path) });
    const options = hasOptions && (savedFrom ? ownCsv : await ask());
    if (options === null) return;
    const info = await this.#findReadable(path, name);
    if (!info) return;
    const request = { file_path: info.filename, datasetName: name, ...options };
    await this.#load({ request, info, insteadOf: savedFrom });
  }

  /** Asks which sheet of a workbook to open. */
  async chooseWorksheet(message: WorksheetsMessage) {
    const { window } = this.services;
    this.begin(message.cmd.cgid);
    const opening = this.#settle();
    window.tell('hideBusy');
    const sheet = await window.ask('chooseWorksheet', message);
    if (sheet === null || !opening) return;
    const name = sheetDatasetName(message.datasetName, sheet);
    if (!(await this.#agreesToOpen(name, 'XLSX', opening.insteadOf))) return;
    await this.#load({
      ...opening,
      request: { ...opening.request, datasetName: name, wsName: sheet },
      // Saving one sheet to its workbook would take the other sheets away.
      info: { ...opening.info, datasetname: name, sheetname: sheet, filetype: 'MEMORY' },
    });
  }

  /** Tells that a file could not be opened, or offers to read it in another encoding. */
  async fail({ message, error, filepath, filetype }: OpenFailure) {
    const { window, log } = this.services;
    const opening = this.#settle();
    // Without a failed call it was not the reading that failed.
    const maybeEncoding = encodedTypes.includes(filetype) && error.includes('Error opening file:');
    if (!opening || !maybeEncoding) return window.showError(message, error);
    window.tell('hideBusy');
    const encoding = await window.ask('chooseEncoding', { error, filepath });
    if (encoding === null) return;
    log.write({ message: `Encoding selected:${encoding}` });
    await this.#load({ ...opening, request: { ...opening.request, encoding } });
  }

  /** Opens again what an earlier session had read from files; nothing needs to be asked a second time. */
  async openAgain(datasets: DatasetInfo[]) {
    for (const info of datasets) if (info.request) await this.#load({ request: info.request, info });
  }

  /** R begins to answer the opening of this result group. */
  begin(group: string | null | undefined) {
    this.#arriving = this.#pending.get(group ?? '');
    this.#pending.delete(group ?? '');
  }

  /** Notes where a dataset came from, before the grid shows it. */
  register({ name, needsSaveAs }: ColumnsMessage) {
    const { loaded, window } = this.services;
    const arrived = this.#settle();
    const opening = arrived?.request.datasetName === name ? arrived : undefined;
    if (opening) {
      for (const old of new Set([name, opening.insteadOf ?? name])) {
        if (loaded.delete(old)) window.tell('closeDatasetTab', { datasetName: old });
      }
    }
    const arrivedInfo = opening && { ...opening.info, request: opening.request };
    const info = loaded.get(name) ?? arrivedInfo ?? memoryDataset(name);
    loaded.set(name, needsSaveAs ? { ...info, filetype: 'MEMORY' } : info);
  }

  /** The opening that R was answering; whatever comes next is about something else. */
  #settle() {
    const opening = this.#arriving;
    this.#arriving = undefined;
    return opening;
  }

  async #load(opening: Opening) {
    const { window, session } = this.services;
    if (!session.running) return window.showError('R has ended', 'Press "Restart R" to start a new session.');
    window.tell('showBusy');
    const cgid = await window.ask('newCommandGroup');
    this.#pending.set(cgid, opening);
    session.write('open', { ...opening.request, cgid });
  }

  async #agreesToOpen(name: string, type: string, savedFrom?: string) {
    const { window, settings, loaded } = this.services;
    const warns = type === 'RDATA' && !getAppConfigFromFile(settings).hideRDataWarning;
    if (!warns && (name === savedFrom || !loaded.has(name))) return true;
    const answer = await window.showBox({
      kind: 'warning',
      buttons: ['Yes', 'No'],
      ...(warns
        ? { message: rDataWarning, checkbox: 'Do not show this warning again.' }
        : { message: `Dataset "${name}" is already open in the grid. Do you want to overwrite it?` }),
    });
    if (answer.checked) {
      await settings.set({ hideRDataWarning: true });
      window.tell('applySettings', getAppConfigFromFile(settings));
    }
    return answer.button === 'Yes';
  }

  /** The file itself, or a copy where its path has characters that not every reader of R takes. */
  async #findReadable(path: string, name: string): Promise<DatasetInfo | undefined> {
    const { window, temporary } = this.services;
    if (hasValidPathchars(path)) {
      const info = fileDataset(name, changeBkslashToFrwdslash(path));
      return (await hasWritePermission(dirname(path))) ? info : { ...info, filetype: 'MEMORY' };
    }
    if (!hasValidPathchars(temporary)) {
      await window.showError('', unsupportedPath(path));
      return undefined;
    }
    const copy = join(temporary, name + extname(path));
    try {
      await copyFile(path, copy);
    } catch (error) {
      await window.showError('', (error as Error).message);
      return undefined;
    }
    return { ...fileDataset(name, changeBkslashToFrwdslash(copy)), filetype: 'MEMORY' };
  }
}
