import { expect, test } from 'vitest';
import { joinLink, type Send } from './link';

interface Kitchen {
  cook: { ask: { dish: string }; answer: string };
  ring: { ask: undefined; answer: undefined };
}
interface Guest {
  taste: { ask: string; answer: boolean };
}

function join(served: string[]): { send: Send<Kitchen> } {
  const kitchen = joinLink<Guest, Kitchen>((text) => guest.receive(text), {
    cook: async ({ dish }): Promise<string> => {
      served.push(dish);
      if (dish === 'stones') throw new Error('Nobody eats stones.');
      return (await kitchen.send('taste', dish)) ? `good ${dish}` : `bad ${dish}`;
    },
    ring: () => {
      served.push('ring');
      return undefined;
    },
  });
  const guest = joinLink<Kitchen, Guest>((text) => kitchen.receive(text), {
    taste: (dish) => dish !== 'soup',
  });
  return guest;
}

test('both sides ask and answer, and calls start in the order they were sent', async () => {
  const served: string[] = [];
  const guest = join(served);
  const answers = await Promise.all([
    guest.send('cook', { dish: 'soup' }),
    guest.send('ring'),
    guest.send('cook', { dish: 'bread' }),
  ]);
  expect(answers).toEqual(['bad soup', undefined, 'good bread']);
  expect(served).toEqual(['soup', 'ring', 'bread']);
});

test('a handler that fails, a name that nobody serves and a cut line reject the call', async () => {
  const guest = join([]);
  await expect(guest.send('cook', { dish: 'stones' })).rejects.toThrow('Nobody eats stones.');
  await expect(guest.send('toString' as 'ring')).rejects.toThrow('Nothing answers "toString".');
  const silent = joinLink<Kitchen, Guest>(() => {}, { taste: () => true });
  const call = silent.send('ring');
  silent.cut();
  await expect(call).rejects.toThrow('The other side is gone.');
});
