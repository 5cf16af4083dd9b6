import { blocksBelow, continueTo } from './longTables';
import { pngAddress } from './pictures';
import { activePane } from './tabs';

/** Has the browser copy all of the marked results: other programs can't fetch charts, nor rows that are not laid out. */
export async function copyWhole(event: ClipboardEvent) {
  const pane = activePane();
  const selection = getSelection();
  if (!pane || !selection) return;
  for (const block of blocksBelow(pane)) if (selection.containsNode(block, true)) continueTo(block);
  const pictures = [...pane.querySelectorAll('img')].filter((picture) => selection.containsNode(picture));
  const coming = pictures.filter(({ complete }) => !complete);
  if (coming.length) {
    event.preventDefault();
    for (const picture of coming) picture.loading = 'eager';
    await Promise.allSettled(coming.map((picture) => picture.decode()));
    document.execCommand('copy');
    return;
  }
  for (const picture of pictures.filter(({ naturalWidth }) => naturalWidth)) {
    const before = ['src', 'width', 'height'].map((name) => [name, picture.getAttribute(name)] as const);
    // Word processors go by these alone.
    const size = { width: 600, height: Math.round((600 * picture.naturalHeight) / picture.naturalWidth) };
    Object.assign(picture, { src: pngAddress(picture), ...size });
    // The browser reads the page once this event is over.
    setTimeout(() => {
      for (const [name, value] of before)
        if (value === null) picture.removeAttribute(name);
        else picture.setAttribute(name, value);
    });
  }
}
