import { type Calls, type Handlers, joinLink, type Send } from '../../shared/link';
import { pageLeft, programEnded, shownElsewhere, steadyLine } from '../../shared/steadyLine';
import { element } from './element';

const endings: Record<number, string> = {
  [programEnded]: 'The program has ended. You can close this page.',
  [shownElsewhere]: 'The program is now shown in another page. Reload this one to bring it back here.',
};

let link: { send: unknown } | undefined;
let ended = false;

/** Whether there is still a program behind the page. */
export const hasProgram = () => !ended;

/** The way to ask the host, once the page has joined it. */
export function toHost<Theirs extends Calls<Theirs>>(): Send<Theirs> {
  return (name, ...ask) => {
    if (!link) throw new Error('The page has not joined the host yet.');
    return (link.send as Send<Theirs>)(name, ...ask);
  };
}

/** Opens the page's one line to the host. It comes back by itself after a lost connection. */
export function openLine<Theirs extends Calls<Theirs>, Ours extends Calls<Ours>>(handlers: Handlers<Ours>) {
  const line = steadyLine((text) => joined.receive(text));
  const joined = joinLink<Theirs, Ours>(line.post, handlers);
  link = joined;
  // A page that was loaded anew is another one to the host.
  const id = Math.random().toString(36).slice(2);

  let socket: WebSocket;
  // Without a word from the page itself, its connection is only lost.
  addEventListener('pagehide', () => socket.close(pageLeft));

  function connect() {
    socket = new WebSocket(`ws://${location.host}${location.pathname}?id=${id}`);
    socket.addEventListener('open', () => line.connect((text) => socket.send(text)));
    socket.addEventListener('message', (event) => line.take(event.data));
    socket.addEventListener('close', ({ code }) => {
      line.disconnect();
      const ending = endings[code];
      ended = ending !== undefined;
      if (ending) document.body.replaceChildren(element('p', { className: 'empty' }, ending));
      else setTimeout(connect, 300);
    });
  }
  connect();
}
