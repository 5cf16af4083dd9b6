import { element } from '../../shell/page/element';

const shownFor = 5000;

// Screen readers read out what comes into a place that was there before.
const place = () => document.getElementById('notices');

const shown = new Map<string, { notice: HTMLElement; timer: number }>();

/** Shows a message that leaves by itself. Told again while it is there, it stays for longer. */
export function showNotice(message: string) {
  const { notice = element('p', {}, message), timer } = shown.get(message) ?? {};
  clearTimeout(timer);
  if (!notice.isConnected) place()?.append(notice);
  const leave = () => {
    notice.remove();
    shown.delete(message);
  };
  shown.set(message, { notice, timer: window.setTimeout(leave, shownFor) });
}

/** Tells people who can't see it what the window shows anyway. */
export function readOut(message: string) {
  const notice = element('p', { className: 'visually-hidden' }, message);
  place()?.append(notice);
  setTimeout(() => notice.remove(), shownFor);
}
