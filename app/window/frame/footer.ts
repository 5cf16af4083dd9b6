import { addresses } from '../../../config.json';
import { element } from '../../shell/page/element';
import { send } from '../host';

/** Links to the makers' site, where the configuration names one. */
export function linkToSite() {
  const link = addresses.site && element('a', { href: addresses.site }, 'Kivora Statistics');
  if (link) document.querySelector('body > footer')?.prepend(link);
}

export async function showRVersion() {
  const version = await send('askR', { cmd: 'paste("R", getRversion())' });
  (document.getElementById('rVersion') as HTMLElement).textContent = String(version);
}
