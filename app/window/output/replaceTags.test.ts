import { expect, test } from 'vitest';
import { replaceTags } from './replaceTags';

test('a plot takes the width of its place, and ids of its own that still belong together', () => {
  const plot =
    '<?xml version="1.0" encoding="UTF-8"?><svg width="720pt" height="504pt" viewBox="0 0 720 504">' +
    '<g id="glyph0"/><clipPath id="clip1"/><use href="#glyph0" clip-path="url(#clip1)" width="9"/></svg>';
  const shown = replaceTags(plot);
  const [glyph = '', clip = ''] = [...shown.matchAll(/ id="(.+?)"/g)].map(([, id]) => id);
  expect(shown).toBe(
    `<svg viewBox="0 0 720 504"><g id="${glyph}"/><clipPath id="${clip}"/>` +
      `<use href="#${glyph}" clip-path="url(#${clip})" width="9"/></svg>`,
  );
  const other = replaceTags(plot);
  for (const id of ['glyph0', 'clip1', glyph, clip]) expect(other).not.toContain(id);
});
