/** The parts of the window that are covered or free as a whole. */
const parts = `#mainnav, #table > :not(#busy), #consoleWrapper, .gutter, #output > .tab-bar button, #outputTabs,
  body > footer`;

const layers = new Set<HTMLElement>();
const watch = new ResizeObserver(arrange);

/** Keeps mouse and keyboard from whatever a layer lies over. */
export function cover(layer: HTMLElement) {
  layers.add(layer);
  watch.observe(layer);
  arrange();
}

/** To be called before the layer goes: the browser then gives the keyboard back to where it was. */
export function uncover(layer: HTMLElement) {
  layers.delete(layer);
  watch.unobserve(layer);
  arrange();
}

function arrange() {
  const covered = [...layers].map((layer) => layer.getBoundingClientRect());
  for (const part of document.querySelectorAll<HTMLElement>(parts)) {
    const { left, top, width, height } = part.getBoundingClientRect();
    part.inert = covered.some((layer) => holds(layer, left + width / 2, top + height / 2));
  }
}

const holds = (layer: DOMRect, x: number, y: number) =>
  x >= layer.left && x <= layer.right && y >= layer.top && y <= layer.bottom;
