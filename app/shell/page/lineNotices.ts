import { makeBox, openDialog, showBox } from './boxes';
import { element } from './element';

/** Covers the page while another one shows the program; what is in it stays. Gives a way to uncover it. */
export function coverPage(bringBack: () => void): () => void {
  const { dialog } = makeBox({
    kind: 'info',
    title: 'The program is open in another page',
    message: 'Results and scripts stay in the page where they were made. Datasets come along.',
    buttons: ['Show it here'],
  });
  let covered = true;
  openDialog(dialog, () => covered && bringBack());
  return () => {
    covered = false;
    dialog.close();
  };
}

export const sayEnded = () =>
  showBox({
    kind: 'info',
    title: 'The program has ended',
    message: 'You can close this page. Until then, what is in it can be read and copied.',
    buttons: ['OK'],
  });

/** Says that the page waits for its connection, once that takes long. */
export function connectionNotice() {
  const message =
    'The connection to the program is lost. This page waits for it, and keeps all that it holds.';
  const notice = element('p', { className: 'connection-notice', role: 'status' }, message);
  let due: number | undefined;
  return {
    lost() {
      due ??= window.setTimeout(() => document.body.append(notice), 3000);
    },
    back() {
      clearTimeout(due);
      due = undefined;
      notice.remove();
    },
  };
}
