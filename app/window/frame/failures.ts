import { send } from '../host';
import { showNotice } from './notices';

function tell(problem: unknown) {
  const message = problem instanceof Error ? problem.message : `${problem}`;
  showNotice(`That did not work: ${message}`);
  send('log', { message, source: 'window', event: 'error' }).catch(() => {});
}

/** Tells of what fails while nobody waits for it. */
export function watchFailures() {
  addEventListener('unhandledrejection', ({ reason }) => tell(reason));
  // The browser reports some layout matters in the same way, but without an error.
  addEventListener('error', ({ error }) => error && tell(error));
}
