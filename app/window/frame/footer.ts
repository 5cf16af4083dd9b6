import { addresses } from '../../../config.json';
import type { FilledControl } from '../../shared/backend';
import { element } from '../../shell/page/element';
import { send } from '../host';

/** Links to the makers' site, where the configuration names one. */
export function linkToSite() {
  const link = addresses.site && element('a', { href: addresses.site }, 'Kivora Statistics');
  if (link) document.querySelector('body > footer')?.prepend(link);
}

/** Has R say which version it is. */
export const askRVersion = () =>
  send('fillControl', { element_id: 'rVersion', cmd: 'paste("R", getRversion())' });

/** Shows R's answer when it is for a label of the footer; gives false when it is not. */
export function fillFooter({ element_id, content }: FilledControl): boolean {
  const label = document.querySelector(`body > footer #${CSS.escape(element_id)}`);
  if (label) label.textContent = [content].flat().join(', ') || 'OFF';
  return !!label;
}
