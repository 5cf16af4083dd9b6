/** The host closes a connection with one of these codes when the page shall not come back. */
export const programEnded = 4000;
export const shownElsewhere = 4001;

/** Writes one text to a connection that is open right now. */
type Write = (text: string) => void;

/**
 * An ordered line of texts over connections that may break. Texts are numbered and kept until the other side
 * has confirmed them; a new connection begins with what each side has, and repeats the rest.
 */
export function steadyLine(receive: (text: string) => void) {
  let write: Write | undefined;
  /** The other side has said where to go on, so new texts may follow in order. */
  let level = false;
  let posted = 0;
  let received = 0;
  let kept: { number: number; text: string }[] = [];

  function post(text: string) {
    kept.push({ number: ++posted, text });
    if (level) write?.(`${posted} ${text}`);
  }

  function confirmed(number: number) {
    const first = kept.findIndex((message) => message.number > number);
    kept = first < 0 ? [] : kept.slice(first);
  }

  function take(frame: string) {
    if (frame[0] === '+') {
      confirmed(Number(frame.slice(1)));
    } else if (frame[0] === '=') {
      confirmed(Number(frame.slice(1)));
      level = true;
      for (const { number, text } of kept) write?.(`${number} ${text}`);
    } else {
      const end = frame.indexOf(' ');
      const number = Number(frame.slice(0, end));
      if (number !== received + 1) return;
      received = number;
      write?.(`+${number}`);
      receive(frame.slice(end + 1));
    }
  }

  return {
    post,
    /** Takes what arrives over the present connection. */
    take,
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
