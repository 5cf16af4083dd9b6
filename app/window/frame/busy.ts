/**
 * Covers the datasets and says what is under way with them. All else can be used meanwhile: what waits for R may wait
 * for long, and Restart R ends that.
 */
export function showBusy({ what }: { what: string | null }) {
  const layer = document.getElementById('busy') as HTMLElement;
  (layer.querySelector('p') as HTMLElement).textContent = what;
  layer.classList.toggle('shown', what !== null);
  for (const part of layer.parentElement?.children ?? [])
    (part as HTMLElement).inert = part !== layer && what !== null;
}

/** Takes away what covers the window until there is something to work on. */
export const uncover = () => document.getElementById('splash')?.remove();
