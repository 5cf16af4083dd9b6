/** Shows the whole page larger or smaller. */
export function setZoomFactor(factor: number) {
  document.documentElement.style.zoom = String(factor);
}
