import { freshToken } from '../frame/ids';

/**
 * Prepares the text of a plot to stand among others in one page: it takes the width of its place, and the
 * ids of its glyphs and clipping paths are its own.
 */
export function replaceTags(svg: string): string {
  const clips = freshToken();
  return svg
    .replace(/<svg[^>]*>/, (tag) => tag.replace(/\s(?:width|height)=(?:"[^"]*"|'[^']*')/g, ''))
    .replaceAll('glyph', freshToken())
    .replaceAll('"clip', `"${clips}`)
    .replaceAll('#clip', `#${clips}`)
    .replace(/<\?xml.*?\?>\s*/, '');
}
