import { showBox } from '../shell/page/boxes';
import { openDatasets } from './grid/openDatasets';
import { send } from './host';

/** Starts R anew, once the person agrees to lose what only the present session holds. */
export async function restartR() {
  if ([...openDatasets.values()].some(({ rows }) => rows.hasValues())) {
    const message =
      'The new R session opens your files again, but changes to datasets that you have not saved will be lost.';
    const buttons = ['Restart', 'Cancel'];
    const { button } = await showBox({ kind: 'warning', title: 'Restart R?', message, buttons });
    if (button !== 'Restart') return;
  }
  await send('restartR');
}
