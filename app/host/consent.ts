import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import type { Shell } from '../shell/host/shell';
import type { Store } from './store';

const whole = 'Read Full version of License Agreement';

/** Asks the person to accept the license agreement, once. Who does not leaves the program. */
export async function checkEULAflag(shell: Shell, settings: Store, applicationFolder: string) {
  const inFolder = (name: string) => join(applicationFolder, name);
  const title = 'End User License Agreement';
  const message = await readFile(inFolder('Kivo_V10_Lic_Short.txt'), 'utf8').catch(() => title);
  while (settings.get('applicflag') !== true) {
    const { button } = await shell.showBox({
      kind: 'question',
      title,
      message,
      buttons: [whole, 'Disagree', 'Agree'],
    });
    if (button === 'Agree' || button === 'Disagree') await settings.set({ applicflag: button === 'Agree' });
    if (button === 'Disagree') await shell.quit();
    // Whoever has no program for it still has to answer.
    if (button === whole) await shell.openOutside(inFolder('Kivo_V10_Lic_Agreement.txt')).catch(() => {});
  }
}
