import type { DesktopWindowCalls } from '../shared/desktop';
import type { Handlers } from '../shared/link';
import type { HostCalls, WindowCalls } from '../shared/messages';
import { joinDesktop } from '../shell/page/join';
import { toHost } from '../shell/page/line';

/** Asks the host. */
export const send = toHost<HostCalls>();

/** Opens the line to the host; `handlers` answer what it asks. */
export const joinHost = (handlers: Omit<Handlers<WindowCalls>, keyof DesktopWindowCalls>) =>
  joinDesktop<HostCalls, WindowCalls>(handlers);
