import { setZoomFactor } from '../../shell/page/zoom';

export function watchZoom() {
  const choice = document.getElementById('zoomer') as HTMLSelectElement;
  choice.addEventListener('change', () => setZoomFactor(Number(choice.value)));
}
