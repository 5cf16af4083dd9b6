/** What one side may ask of the other: a name, what is asked with it, and what comes back. */
export type Calls<C> = { [Name in keyof C]: { ask: unknown; answer: unknown } };

type Answered<Answer> = [Answer] extends [undefined] ? void | Promise<void> : Answer | Promise<Answer>;

export type Handlers<C extends Calls<C>> = {
  [Name in keyof C]: (ask: C[Name]['ask']) => Answered<C[Name]['answer']>;
};

export type Send<C extends Calls<C>> = <Name extends keyof C>(
  name: Name,
  ...ask: C[Name]['ask'] extends undefined ? [] : [ask: C[Name]['ask']]
) => Promise<C[Name]['answer']>;

type Frame =
  | { call: number; name: string; ask?: unknown }
  | { reply: number; answer?: unknown }
  | { reply: number; error: string };

/**
 * Joins two sides over any ordered carrier of texts. Handlers start in the order in which the other side
 * sent, so a handler that acts before its first await keeps that order.
 */
export function joinLink<Theirs extends Calls<Theirs>, Ours extends Calls<Ours>>(
  write: (text: string) => void,
  handlers: Handlers<Ours>,
) {
  const waiting = new Map<number, { resolve: (answer: never) => void; reject: (error: Error) => void }>();
  let calls = 0;
  const post = (frame: Frame) => write(JSON.stringify(frame));

  const send = ((name: string, ask?: unknown) =>
    new Promise((resolve, reject) => {
      const call = ++calls;
      waiting.set(call, { resolve, reject });
      post({ call, name, ask });
    })) as Send<Theirs>;

  async function serve(call: number, name: string, ask: unknown) {
    try {
      const handler = Object.hasOwn(handlers, name) ? handlers[name as keyof Ours] : undefined;
      if (!handler) throw new Error(`Nothing answers "${name}".`);
      post({ reply: call, answer: await handler(ask as never) });
    } catch (error) {
      post({ reply: call, error: error instanceof Error ? error.message : String(error) });
    }
  }

  function receive(text: string) {
    const frame = JSON.parse(text) as Frame;
    if ('call' in frame) {
      void serve(frame.call, frame.name, frame.ask);
      return;
    }
    const asked = waiting.get(frame.reply);
    waiting.delete(frame.reply);
    if ('error' in frame) asked?.reject(new Error(frame.error));
    else asked?.resolve(frame.answer as never);
  }

  /** Fails what is still unanswered, once the carrier is gone. */
  function cut() {
    for (const { reject } of waiting.values()) reject(new Error('The other side is gone.'));
    waiting.clear();
  }

  return { send, receive, cut };
}
