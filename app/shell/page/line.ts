import { steadyLine } from '../../shared/steadyLine';

/** The host closes a connection with one of these when the page shall not come back. */
const endings: Record<number, string> = {
  4000: 'The program has ended. You can close this page.',
  4001: 'The program is now shown in another page. Reload this one to bring it back here.',
};

/** The page's line to the host. It comes back by itself after a lost connection. */
export function openLine(receive: (text: string) => void) {
  const id = Math.random().toString(36).slice(2);
  const line = steadyLine(receive);

  function connect() {
    const socket = new WebSocket(`ws://${location.host}${location.pathname}?id=${id}`);
    socket.addEventListener('open', () => line.connect((text) => socket.send(text)));
    socket.addEventListener('message', (event) => line.take(event.data));
    socket.addEventListener('close', ({ code }) => {
      line.disconnect();
      const ending = endings[code];
      if (ending) document.body.replaceChildren(ending);
      else setTimeout(connect, 300);
    });
  }
  connect();
  return line.post;
}
