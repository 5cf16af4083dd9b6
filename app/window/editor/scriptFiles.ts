import { pickPath } from '../../shell/page/pickers';
import { bytesOf, readText } from '../fileContent';
import { showEditor } from '../frame/panes';
import { send } from '../host';
import { tellUsage } from '../outputUsage';
import { saveFile } from '../saveFile';
import { appendText, scriptText } from './rEditor';

/** Saves the text of the R editor. */
export async function exportRscript(): Promise<'saved' | 'cancelled' | 'failed'> {
  tellUsage('export_R_start');
  const path = await pickPath({
    kind: 'save',
    title: 'Select the File Path to save',
    button: 'Save R Script',
    filters: [{ name: 'R Script', extensions: ['R'] }],
    fileName: 'script',
  });
  if (path === null) return 'cancelled';
  if (!(await saveFile(path, async () => ({ text: scriptText() })))) return 'failed';
  tellUsage('save_R_script');
  return 'saved';
}

/** Puts an R script below what the R editor holds. */
export async function importRscript({ path }: { path: string }) {
  showEditor(true);
  tellUsage('open_R_start');
  const text = readText(bytesOf(await send('readFile', { path })));
  appendText(`\n${text.replace(/\r\n?/g, '\n')}`);
}
