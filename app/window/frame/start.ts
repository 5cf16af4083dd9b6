import { version } from '../../../config.json';
import type { Handlers } from '../../shared/link';
import type { WindowCalls } from '../../shared/messages';
import { element } from '../../shell/page/element';
import { beginLoading, showBusy } from './busy';
import { watchFailures } from './failures';
import { linkToSite } from './footer';
import logo from './logo.svg';
import { showNotice } from './notices';
import { splitPanes } from './panes';
import { makeStrip } from './strips';
import { offerTextMenu } from './textMenu';
import { watchTooltips } from './tooltips';
import { watchZoom } from './zoom';

export const frameHandlers = {
  showBusy,
  async showNotice({ message }) {
    showNotice(message);
  },
  async showStatus({ status }) {
    (document.getElementById('status') as HTMLElement).textContent = status;
  },
} satisfies Partial<Handlers<WindowCalls>>;

/** The system shows the program's window by the title and icon of the page outside. */
function showOutside() {
  const outside = parent.document;
  outside.title = document.title;
  outside.head.append(element('link', { rel: 'icon', href: new URL(logo, location.href).href }));
}

/** Brings the page's own furniture to life: panes, tab strips, zoom and tooltips. */
export function startFrame() {
  beginLoading();
  const place = document.getElementById('version');
  if (place) place.textContent = `Version: ${version}`;
  showOutside();
  linkToSite();
  splitPanes();
  for (const row of document.querySelectorAll<HTMLElement>('.strip > .tabs')) makeStrip(row);
  watchFailures();
  watchZoom();
  watchTooltips();
  offerTextMenu();
}
