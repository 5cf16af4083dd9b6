import { type Handlers, joinLink, type Send } from '../shared/link';
import type { HostCalls, WindowCalls } from '../shared/messages';
import { openLine } from '../shell/page/line';

let line: { send: Send<HostCalls> } | undefined;

/** Asks the host. */
export const send: Send<HostCalls> = (name, ...ask) => {
  if (!line) throw new Error('The page has not joined the host yet.');
  return line.send(name, ...ask);
};

/** Opens the one line to the host; `handlers` answer what it asks. What is asked from now on reaches it in order. */
export function joinHost(handlers: Handlers<WindowCalls>) {
  const post = openLine((text) => link.receive(text));
  const link = joinLink<HostCalls, WindowCalls>(post, handlers);
  line = link;
}
