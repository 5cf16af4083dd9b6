import { expect, test } from 'vitest';
import base from '../base.css?raw';
import cherry from './darkcherry-theme.css?raw';
import plain from './default-theme.css?raw';
import dracula from './dracula-theme.css?raw';
import gray from './gray-theme.css?raw';
import indigo from './indigo-theme.css?raw';

const colours = (styles: string) =>
  Object.fromEntries([...styles.matchAll(/--([\w-]+): (#\w{6})/g)].map(([, name, value]) => [name, value]));

function brightness(colour: string): number {
  const [red = 0, green = 0, blue = 0] = [1, 3, 5].map((at) => {
    const part = Number.parseInt(colour.slice(at, at + 2), 16) / 255;
    return part <= 0.04045 ? part / 12.92 : ((part + 0.055) / 1.055) ** 2.4;
  });
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue;
}

function contrast(one: string, other: string): number {
  const [dark = 0, light = 0] = [brightness(one), brightness(other)].sort((a, b) => a - b);
  return (light + 0.05) / (dark + 0.05);
}

/** A colour laid over another one. */
function blend(colour: string, ground: string, share: number): string {
  const part = (text: string, at: number) => Number.parseInt(text.slice(at, at + 2), 16);
  const mixed = [1, 3, 5].map((at) => Math.round(part(colour, at) * share + part(ground, at) * (1 - share)));
  return `#${mixed.map((value) => value.toString(16).padStart(2, '0')).join('')}`;
}

/** Every pair of text and ground that the styles use. */
const pairs: [text: string, grounds: string[]][] = [
  ['text', ['white', 'card-background', 'light', 'light-gray', 'list-item-hover']],
  ['dark-gray', ['white', 'light', 'list-item-hover']],
  ['gray', ['white', 'card-background', 'light', 'list-item-hover']],
  ['orange-highlight', ['white', 'card-background']],
  ['on-highlight', ['orange-highlight']],
  ['on-dark', ['dark', 'darker']],
  ['on-dark-quiet', ['dark', 'darker']],
];

test.each(Object.entries({ plain, gray, indigo, cherry, dracula }))(
  'the %s theme is readable',
  (_, styles) => {
    const theme = colours(styles);
    const colour: Record<string, string> = { text: theme.darker, ...colours(base), ...theme };
    const faint = pairs.flatMap(([text, grounds]) =>
      grounds
        .filter((ground) => !(contrast(colour[text] ?? '', colour[ground] ?? '') >= 4.5))
        .map((ground) => `${text} on ${ground}`),
    );
    expect(faint).toEqual([]);

    const share = Number(/--edge: color-mix\(in srgb, var\(--gray\) (\d+)%/.exec(base)?.[1]) / 100;
    const edge = (ground: string) => contrast(blend(theme.gray ?? '', ground, share), ground);
    expect(Math.min(edge(theme.white ?? ''), edge(theme.light ?? ''))).toBeGreaterThan(3);
  },
);
