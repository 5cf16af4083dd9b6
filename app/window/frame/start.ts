import type { Handlers } from '../../shared/link';
import type { WindowCalls } from '../../shared/messages';
import { hideBusyIndicator, showBusyIndicator } from './busy';
import { showNotice } from './notices';
import { splitPanes } from './panes';
import { makeStrip } from './strips';
import { watchTooltips } from './tooltips';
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
  watchTooltips();
}
