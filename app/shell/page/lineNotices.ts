import { showBox } from './boxes';
import { element } from './element';

/** Covers the page while another one shows the program. Done when the person wants it back. */
export const sayElsewhere = () =>
  showBox({
    kind: 'info',
    title: 'The program is open in another page',
    message: 'It can be in one page at a time. Your datasets, results and script come along.',
    buttons: ['Show it here'],
  });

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
