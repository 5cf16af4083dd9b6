import { Tooltip } from 'bootstrap';
import type { Handlers } from '../../shared/link';
import type { WindowCalls } from '../../shared/messages';
import { hideBusyIndicator, showBusyIndicator } from './busy';
import { showNotice } from './notices';
import { splitPanes } from './panes';
import { makeStrip } from './strips';
import { watchZoom } from './zoom';

export const frameHandlers = {
  async showBusy() {
    showBusyIndicator();
  },
  async hideBusy() {
    hideBusyIndicator();
  },
  async showNotice({ message }) {
    showNotice(message);
  },
} satisfies Partial<Handlers<WindowCalls>>;

/** Brings the page's own furniture to life: panes, tab strips, zoom and tooltips. */
export function startFrame() {
  splitPanes();
  for (const row of document.querySelectorAll<HTMLElement>('.strip > .tabs')) makeStrip(row);
  watchZoom();
  showTooltips();
}

/** Also for what comes into the page later. */
function showTooltips() {
  const selector = '.enable-tooltip';
  new Tooltip(document.body, { selector, trigger: 'hover', delay: { show: 500, hide: 0 }, animation: false });
  document.addEventListener(
    'click',
    (event) => {
      const hovered = (event.target as HTMLElement).closest(selector);
      if (hovered) Tooltip.getInstance(hovered)?.hide();
    },
    true,
  );
}
