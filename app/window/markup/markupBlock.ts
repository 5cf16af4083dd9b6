import './markup.css';
import { element } from '../../shell/page/element';

/** Cleaned markup as a block of its own, its tables in the looks of the program. */
export function markupBlock(clean: DocumentFragment): HTMLElement {
  for (const table of clean.querySelectorAll('table')) table.classList.add('result-table');
  return element('div', { className: 'markup' }, clean);
}
