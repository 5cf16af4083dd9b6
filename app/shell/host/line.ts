import { WebSocket } from 'ws';
import { type Calls, type Handlers, joinLink, type Send } from '../../shared/link';
import { pageLeft, programEnded, shownElsewhere, steadyLine, type Turn } from '../../shared/steadyLine';

/**
 * How long a page may be away before its window counts as closed: after it left by itself, perhaps to be loaded anew
 * over a slow line, and after it was lost. It may have crashed, or the machine that shows it may sleep overnight.
 */
const patience = { left: 10_000, lost: 12 * 3_600_000 };
/** How long others wait with taking the window from a page that left: mostly, it is there again at once. */
const courtesy = 4_000;

/**
 * The host's end of the line to one window. The line outlives a lost connection; a page that was loaded anew
 * starts afresh. Of several pages only one has the window at a time.
 */
export function windowLine<Theirs extends Calls<Theirs>, Ours extends Calls<Ours>>(
  handlers: Handlers<Ours>,
  gone: () => void,
) {
  let socket: WebSocket | undefined;
  let page: string | null = null;
  let line = freshLine();
  let leaving: NodeJS.Timeout | undefined;
  let leftAt = Number.POSITIVE_INFINITY;

  function freshLine() {
    const carrier = steadyLine((text) => link.receive(text));
    const link = joinLink<Theirs, Ours>(carrier.post, handlers);
    return { carrier, link };
  }

  function join(joining: WebSocket, id: string, turn: Turn = 'free') {
    const isFree = {
      free: socket?.readyState !== WebSocket.OPEN,
      later: Date.now() > leftAt + courtesy,
      now: true,
    }[turn];
    if (page !== null && page !== id && !isFree) {
      joining.close(shownElsewhere);
      return;
    }
    clearTimeout(leaving);
    if (page === id) {
      socket?.terminate();
    } else if (page !== null) {
      socket?.close(shownElsewhere);
      line.link.cut();
      line = freshLine();
    }
    page = id;
    leftAt = Number.POSITIVE_INFINITY;
    socket = joining;
    const { carrier } = line;
    joining.on('message', (data) => socket === joining && carrier.take(String(data)));
    joining.on('close', (code) => {
      if (socket !== joining) return;
      carrier.disconnect();
      if (code === pageLeft) leftAt = Date.now();
      leaving = setTimeout(gone, code === pageLeft ? patience.left : patience.lost);
    });
    carrier.connect((text) => joining.send(text));
  }

  const send = ((...call: Parameters<Send<Theirs>>) => line.link.send(...call)) as Send<Theirs>;

  function end() {
    clearTimeout(leaving);
    const last = socket;
    socket = undefined;
    last?.close(programEnded);
    line.link.cut();
  }

  return { send, join, end };
}
