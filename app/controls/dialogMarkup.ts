import type { baseElement, DialogConfig } from './control';
import { attributes, html, Markup } from './markup';

/** What stands in a part of the page: controls, or their markup. */
type Stack = (string | Pick<baseElement, 'content'>)[];

/** The dialog's button in the ribbon. */
export interface NavEntry {
  name: string;
  icon: string;
  modal?: string;
  modal_id?: string;
  onclick?: string;
  datasetRequired?: boolean;
  description?: string;
}

/** Which controls stand where. */
export interface DialogContent {
  /** Above and below everything else. */
  head?: Stack;
  bottom?: Stack;
  /** The only column of layout "one". */
  items?: Stack;
  /** The columns of layouts "two" and "three", and their widths in twelfths. */
  left?: Stack;
  center?: Stack;
  right?: Stack;
  sizeleft?: number;
  sizecenter?: number;
  sizeright?: number;
  nav?: NavEntry;
}

const stack = (parts: Stack = []) =>
  new Markup(parts.map((part) => (typeof part === 'string' ? part : part.content)).join(''));

const column = (parts: Stack | undefined, width: number, classes = '') =>
  html`<div ${attributes({ class: `dialog-column ${classes}`, style: `flex-grow: ${width}` })}>${stack(parts)}</div>`;

function columns(type: DialogConfig['modalType'], content: DialogContent): Markup {
  const { items, left, center, right, sizeleft = 4, sizecenter = 6, sizeright } = content;
  if (type === 'two')
    return html`${column(left, sizeleft, 'sources')}${column(right, sizeright ?? 8, 'destination')}`;
  if (type === 'three')
    return html`${column(left, sizeleft)}${column(center, sizecenter)}${column(right, sizeright ?? 2)}`;
  return column(items, 12);
}

const button = (id: string, label: string, icon: string, text = '') => html`<button type="button"
  ${attributes({ id, class: `icon-button enable-tooltip ${text && 'primary'}`, title: label, 'aria-label': label })}>
  <i ${attributes({ class: `ti ti-${icon}` })}></i>${text}</button>`;

/** The page of a dialog. */
export function dialogMarkup(config: DialogConfig, content: DialogContent): string {
  const { id, label, modalType } = config;
  const row = (parts?: Stack) => parts && html`<div class="dialog-column">${stack(parts)}</div>`;
  return html`<dialog class="modal" closedby="closerequest" ${attributes({ id, 'aria-labelledby': `${id}Label` })}>
    <div class="modal-dialog"><div class="modal-content" tabindex="-1">
      <div class="dialog-header">
        <h2 ${attributes({ id: `${id}Label` })}>${label}</h2>
        <div class="tool-row">
          ${button(`${id}Save`, 'Save Settings', 'device-floppy', 'Save')}
          ${button(`${id}Submit`, 'Execute dialog', 'player-play', 'Execute')}
          ${button(`${id}Syntax`, 'Show R Syntax', 'code')}
          ${button(`${id}Help`, 'Help on dialog', 'help-circle')}
          ${button(`${id}Close`, 'Close dialog', 'x')}
        </div>
      </div>
      <div class="modal-body">
        ${row(content.head)}
        <div class="dialog-columns">${columns(modalType, content)}</div>
        ${row(content.bottom)}
      </div>
    </div></div>
  </dialog>`.text;
}
