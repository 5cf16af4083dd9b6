import { makeStrip } from '../../window/frame/strips';
import { attributes, html, type Markup } from '../markup';
import { showTab } from '../tabsView';
import { type Operator, palette } from './operators';

export function operatorButton({ value, face = value, hint, inserts }: Operator, active = false): Markup {
  const marks = attributes({
    class: `button formula-btn enable-tooltip${active ? ' activated' : ''}`,
    val: value,
    inserts,
    title: hint,
    'aria-pressed': inserts ? undefined : String(active),
  });
  return html`<button type="button" ${marks}>${face}</button>`;
}

/** The tabs of functions above a builder, "+" switched on. */
export function paletteMarkup(id: string): Markup {
  const tabs = Object.keys(palette).map((name, at) => {
    const marks = attributes({
      class: `tab${at ? '' : ' active'}`,
      'aria-selected': String(!at),
      'aria-controls': `${id}_tab${at + 1}`,
    });
    return html`<button type="button" role="tab" ${marks}>${name}</button>`;
  });
  const panes = Object.values(palette).map((buttons, at) => {
    const marks = attributes({ id: `${id}_tab${at + 1}`, class: 'operators', hidden: at > 0 });
    const shown = buttons.map((button) => operatorButton(button, button.value === '+'));
    return html`<div role="tabpanel" ${marks}>${shown}</div>`;
  });
  return html`<div class="palette">
    <div class="strip"><div class="tabs" role="tablist">${tabs}</div></div>${panes}
  </div>`;
}

/** Lets the tabs of a palette show their functions; nothing stays switched on when they change. */
export function wirePalette(palette: HTMLElement) {
  const row = palette.querySelector<HTMLElement>('.tabs');
  if (!row) return;
  makeStrip(row);
  row.addEventListener('click', ({ target }) => {
    const chosen = (target as Element).closest('[role=tab]');
    if (!chosen) return;
    deactivate(palette);
    showTab(chosen);
  });
}

export function switchOperator(button: Element, on: boolean) {
  button.classList.toggle('activated', on);
  if (button.matches('button')) button.ariaPressed = String(on);
}

export function deactivate(within: Element) {
  for (const active of within.querySelectorAll('.activated')) switchOperator(active, false);
}

/** The operator that is switched on: the values of all that is active, one after the other. */
export const activeOperator = (within: Element): string =>
  [...within.querySelectorAll<HTMLInputElement>('.activated')]
    .map((active) => active.getAttribute('val') ?? active.value)
    .join('');
