import type { DesktopHostCalls } from '../../shared/desktop';
import { showBox } from './boxes';
import { toHost } from './line';

const send = toHost<DesktopHostCalls>();

/** Opens a web address in a new tab; browsers allow that right after a click only, so there may be one to ask for. */
export async function openTab({ address }: { address: string }) {
  if (open(address)) return;
  const { button } = await showBox({ kind: 'info', message: address, buttons: ['Open', 'Cancel'] });
  if (button) open(address);
}

/** Links to other places open in the person's own browser; the page stays, and is opened nowhere else. */
export function watchLinks() {
  const follow = (event: MouseEvent) => {
    const link = (event.target as Element).closest<HTMLAnchorElement>('a[href]');
    if (!link || event.button === 2) return;
    const { button, ctrlKey, metaKey, shiftKey, altKey } = event;
    const inside = link.origin === location.origin;
    if (inside && !(button || ctrlKey || metaKey || shiftKey || altKey)) return;
    event.preventDefault();
    if (inside) return;
    const address = link.href;
    if (matchMedia('(display-mode: browser)').matches) void openTab({ address });
    else send('openOutside', { target: address }).catch(() => openTab({ address }));
  };
  addEventListener('click', follow);
  addEventListener('auxclick', follow);
}
