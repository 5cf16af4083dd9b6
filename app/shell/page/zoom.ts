/** Shows the whole page larger or smaller. Only a frame's zoom keeps what the page measures in step with the mouse. */
export function setZoomFactor(factor: number) {
  (window.frameElement as HTMLElement | null)?.style.setProperty('--zoom', String(factor));
  document.documentElement.classList.toggle('enlarged', factor > 1);
}
