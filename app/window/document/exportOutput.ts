import { zipSync } from 'fflate';
import type { FileContent } from '../../shared/desktop';
import { showErrorBox } from '../../shell/page/boxes';
import { pickPath } from '../../shell/page/pickers';
import { send } from '../host';
import { tellUsage } from '../outputUsage';
import { binary, saveFile } from '../saveFile';
import { writeKmd } from './kmd';
import { readTab } from './readTab';
import { writeRMarkdown } from './rMarkdown';
import { writeWebPage } from './webPage';

const filters = [
  { name: 'Kivora', extensions: ['Kmd'] },
  { name: 'R Markdown', extensions: ['Rmd'] },
  { name: 'HTML', extensions: ['html'] },
];

const unexecuted =
  'Seems like your analysis contains unexecuted inputs, it may result in data discrapency during future import ' +
  'operations.\n\nPlease execute outstanding analysis either one by one or by clicking run on outut tab control bar';

/** Saves an output tab in the form that the chosen file name asks for. */
export async function exportOutput(pane: HTMLElement): Promise<'saved' | 'cancelled' | 'failed'> {
  tellUsage('export_start');
  const fileName = document.getElementById(pane.getAttribute('parentli') ?? '')?.textContent;
  const title = 'Select the File Path to save';
  const path = await pickPath({ kind: 'save', title, button: 'Export', filters, fileName: fileName ?? '' });
  if (path === null) return 'cancelled';
  let content: FileContent;
  try {
    content = await exportKvMarkdown(pane, path);
  } catch (error) {
    console.error(error);
    await showErrorBox('Unexecuted inputs error', unexecuted);
    return 'failed';
  }
  if (!(await saveFile(path, async () => content))) return 'failed';
  tellUsage('export_done');
  return 'saved';
}

/** The content of the file at `path`, in the form of its extension. */
async function exportKvMarkdown(pane: HTMLElement, path: string): Promise<FileContent> {
  const [, name = '', extension = ''] = /([^\\/]*)\.(.*?)$/.exec(path) ?? [];
  if (extension.toLowerCase() === 'html')
    return { text: writeWebPage(await readTab(pane, 'MathML'), tableLooks()) };
  const groups = await readTab(pane, 'TeX');
  if (extension.toLowerCase() === 'rmd')
    return { text: writeRMarkdown(groups, name, await send('libraryFolder')) };
  const archive = zipSync({ [name]: new TextEncoder().encode(writeKmd(groups, name)) });
  return binary(new Blob([archive as Uint8Array<ArrayBuffer>]));
}

/** The rules that the program's own style sheet has for tables. */
function tableLooks(): string {
  const rules = [...document.styleSheets].flatMap((sheet) => [...sheet.cssRules]);
  return rules
    .filter((rule) => rule instanceof CSSLayerBlockRule && rule.name === 'tables')
    .map((rule) => rule.cssText)
    .join('\n');
}
