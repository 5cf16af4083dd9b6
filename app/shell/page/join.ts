import type { DesktopHostCalls, DesktopWindowCalls } from '../../shared/desktop';
import type { Calls, Handlers } from '../../shared/link';
import { showBox } from './boxes';
import { keepPage } from './keep';
import { openLine } from './line';
import { openTab, watchLinks } from './outside';
import { pickPath } from './pickers';

/** Joins the page to the host; `handlers` answer what the host asks beside the desktop's own calls. */
export function joinDesktop<
  Theirs extends DesktopHostCalls & Calls<Theirs>,
  Ours extends DesktopWindowCalls & Calls<Ours>,
>(handlers: Omit<Handlers<Ours>, keyof DesktopWindowCalls>) {
  const desktop: Handlers<DesktopWindowCalls> = { showBox, pickPath, openTab };
  openLine<Theirs, Ours>({ ...handlers, ...desktop } as Handlers<Ours>);
  keepPage();
  watchLinks();
}
