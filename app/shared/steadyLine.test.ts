import { expect, test } from 'vitest';
import { steadyLine } from './steadyLine';

/** Two ends, and a connection between them that carries texts one step at a time and loses them when it breaks. */
function joined() {
  const got: [string[], string[]] = [[], []];
  const ends = [steadyLine((text) => got[0].push(text)), steadyLine((text) => got[1].push(text))] as const;
  let travelling: (() => void)[] = [];

  return {
    ends,
    got,
    connect() {
      travelling = [];
      ends.forEach((end, side) => {
        end.connect((text) => travelling.push(() => ends[side ? 0 : 1].take(text)));
      });
    },
    carry(steps: number) {
      for (let step = 0; step < steps; step++) travelling.shift()?.();
    },
    cut() {
      travelling = [];
      for (const end of ends) end.disconnect();
    },
  };
}

test('whenever the connection breaks, every text arrives once and in order, both ways', () => {
  const { ends, got, connect, carry, cut } = joined();
  const sent: [string[], string[]] = [[], []];
  for (let round = 0; round < 200; round++) {
    if (round % 7 !== 3) connect();
    for (const side of [0, 1] as const) {
      for (let count = 0; count < (round * (side + 3)) % 5; count++) {
        const text = `${side}: ${round}.${count}\n`;
        sent[side].push(text);
        ends[side].post(text);
        carry(round % 3);
      }
    }
    carry((round * 5) % 11);
    cut();
  }
  connect();
  carry(10_000);
  expect(got).toEqual([sent[1], sent[0]]);
});
