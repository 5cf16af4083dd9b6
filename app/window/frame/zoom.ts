import { setZoomFactor } from '../../shell/page/zoom';

const choice = () => document.getElementById('zoomer') as HTMLSelectElement;

function zoomTo(place: number) {
  const { options } = choice();
  choice().selectedIndex = Math.min(Math.max(place, 0), options.length - 1);
  setZoomFactor(Number(choice().value));
}

const larger = () => zoomTo(choice().selectedIndex + 1);
const smaller = () => zoomTo(choice().selectedIndex - 1);

/** The keys that people know from elsewhere. */
export const zoomKeys = {
  'Ctrl++': larger,
  'Ctrl+=': larger,
  'Ctrl+-': smaller,
  'Ctrl+0': () => zoomTo([...choice().options].findIndex((option) => option.defaultSelected)),
};

export function watchZoom() {
  choice().addEventListener('change', () => zoomTo(choice().selectedIndex));
  let turned = 0;
  addEventListener('wheel', ({ ctrlKey, deltaY }) => {
    if (!ctrlKey) return;
    turned += deltaY;
    // A touchpad sends many small turns.
    if (Math.abs(turned) < 50) return;
    if (turned < 0) larger();
    else smaller();
    turned = 0;
  });
}
