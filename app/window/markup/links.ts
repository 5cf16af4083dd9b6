import { send } from '../host';

/** A link opens in the system's own program: following it here would leave the window. */
export function openLinksOutside() {
  document.addEventListener('click', (event) => {
    const target = (event.target as Element).closest('a[href]')?.getAttribute('href');
    if (!target || target.startsWith('#')) return;
    event.preventDefault();
    void send('openOutside', { target });
  });
}
