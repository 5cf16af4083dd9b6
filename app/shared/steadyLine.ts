/** The host closes a connection with one of these codes when the page shall not come back. */
export const programEnded = 4000;
export const shownElsewhere = 4001;
/** The page closes its connection with this code when it is closed itself, or loaded anew. */
export const pageLeft = 4002;

/**
 * When a page wants a window that another page may show: if its line is free, once that page has left, or now,
 * because the person says so.
 */
export type Turn = 'free' | 'later' | 'now';

/** Writes one text to a connection that is open right now. */
type Write = (text: string) => void;

/**
 * An ordered line of texts over connections that may break. Texts are kept until the other side has confirmed
 * them; a new connection begins with how many each side has got, and repeats the rest.
 */
export function steadyLine(receive: (text: string) => void) {
  let write: Write | undefined;
  /** The other side has said where to go on, so new texts may follow. */
  let level = false;
  let received = 0;
  let confirmed = 0;
  let kept: string[] = [];

  function confirm(count: number) {
    kept = kept.slice(count - confirmed);
    confirmed = count;
  }

  return {
    post(text: string) {
      kept.push(text);
      if (level) write?.(`:${text}`);
    },
    /** Takes what arrives over the present connection. */
    take(frame: string) {
      const content = frame.slice(1);
      if (frame[0] === ':') {
        received += 1;
        write?.(`+${received}`);
        receive(content);
      } else {
        confirm(Number(content));
        if (frame[0] === '+') return;
        level = true;
        for (const text of kept) write?.(`:${text}`);
      }
    },
    connect(over: Write) {
      write = over;
      level = false;
      write(`=${received}`);
    },
    disconnect() {
      write = undefined;
      level = false;
    },
  };
}
