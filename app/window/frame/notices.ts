import { element } from '../../shell/page/element';

const shownFor = 5000;

function tell(message: string, className: string) {
  const notice = element('p', { className }, message);
  // Screen readers read out what comes into a place that was there before.
  document.getElementById('notices')?.append(notice);
  setTimeout(() => notice.remove(), shownFor);
}

/** Shows a message that leaves by itself. */
export const showNotice = (message: string) => tell(message, '');

/** Tells people who can't see it what the window shows anyway. */
export const readOut = (message: string) => tell(message, 'visually-hidden');
