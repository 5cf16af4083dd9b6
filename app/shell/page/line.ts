import { type Calls, type Handlers, joinLink, type Send } from '../../shared/link';
import { pageLeft, programEnded, shownElsewhere, steadyLine, type Turn } from '../../shared/steadyLine';
import { connectionNotice, sayElsewhere, sayEnded } from './lineNotices';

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
  let covered = false;
  // Without a word from the page itself, its connection is only lost. One that loads anew to show the window keeps it.
  addEventListener('pagehide', () => covered || socket.close(pageLeft));
  const connection = connectionNotice();

  function connect(turn: Turn) {
    const joining = new WebSocket(`ws://${location.host}${location.pathname}?id=${id}&turn=${turn}`);
    socket = joining;
    joining.addEventListener('open', () => {
      if (!covered) line.connect((text) => joining.send(text));
    });
    joining.addEventListener('message', (event) => {
      if (covered) {
        // What this page still had to say is out of date. The other one's work comes with a new start.
        ended = true;
        location.reload();
        return;
      }
      line.take(event.data);
      connection.back();
    });
    joining.addEventListener('close', ({ code }) => {
      if (socket !== joining) return;
      line.disconnect();
      if (code === programEnded) {
        ended = true;
        void sayEnded();
        return;
      }
      if (code !== shownElsewhere) {
        connection.lost();
      } else if (!covered) {
        covered = true;
        void sayElsewhere().then(() => connect('now'));
      }
      setTimeout(() => socket === joining && connect(covered ? 'later' : 'free'), covered ? 2000 : 300);
    });
  }
  connect('free');
}
