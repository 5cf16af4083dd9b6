import type { Handlers } from '../../shared/link';
import type { WindowCalls } from '../../shared/messages';
import { exportRscript, importRscript } from '../editor/scriptFiles';
import { oneAtATime } from '../frame/oneAtATime';
import { activePane } from '../output/tabs';
import { closingApp } from './closing';

export const documentHandlers = {
  mayClose: closingApp,
  importScript: importRscript,
  // What reads and writes documents is loaded with the first one.
  importDocument: async (file) => (await import('./importDocument')).importKvMarkdown(file),
} satisfies Partial<Handlers<WindowCalls>>;

/** Gives the buttons that save results and scripts something to do. */
export function startDocuments() {
  document.getElementById('exportRscript')?.addEventListener('click', exportRscript);
  const exportPane = oneAtATime(async () => {
    const { exportOutput } = await import('./exportOutput');
    await exportOutput(activePane() as HTMLElement);
  });
  document.getElementById('exportOutput')?.addEventListener('click', exportPane);
}
