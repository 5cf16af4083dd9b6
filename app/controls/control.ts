import { showErrorBox } from '../shell/page/boxes';
import { attributes, html, type Markup } from './markup';
import { transform, type Value, wrap } from './values';

/** From a control's `no` to the R expression whose value fills it: a template, or a function that writes R. */
export type FillCommands = Record<string, string | ((value: string, dataset: string) => string)>;

/** What a dialog says of itself; every control is made with it. */
export interface DialogConfig {
  /** Names the dialog's page and begins the ids of its controls; holds no underscore. */
  id: string;
  /** The title, also of the results. */
  label: string;
  modalType?: 'one' | 'two' | 'three';
  /** The template of the R text. */
  RCode?: string;
  /** `false`: runs once on the whole dataset although a split is set. */
  splitProcessing?: boolean;
  /** What R fills when the dialog opens; a text is read as JSON. */
  pre_start_r?: string | FillCommands;
}

export interface ControlOptions {
  /** The control's name in its dialog: ends its page id, and names its value in the R template. */
  no?: string;
  label?: string;
  required?: boolean;
  /** The words that say how the value becomes R text; see `transform`. */
  extraction?: string;
  /** A text around the value, with "%val%" in its place; left out when the value is empty. */
  wrapped?: string;
  /** Further style classes. */
  style?: string;
}

/** Why a control does not let the dialog run. */
export interface Refusal {
  title: string;
  text: string;
}

/** The controls that stand in the page, by their element ids. */
export const shownControls = new Map<string, baseElement>();

const made = new WeakMap<DialogConfig, baseElement[]>();

/** The controls made for a dialog, those outside its control table too. */
export function controlsOf(config: DialogConfig): baseElement[] {
  const controls = made.get(config) ?? [];
  made.set(config, controls);
  return controls;
}

/**
 * What all controls have in common. `Plain` is the value as the dialogs of the program get it, such as one
 * name where the page holds a list of one.
 */
export abstract class baseElement<Options extends ControlOptions = ControlOptions, Plain = unknown> {
  readonly id: string;

  constructor(
    readonly config: DialogConfig,
    readonly options: Options,
  ) {
    this.id = `${config.id}_${options.no}`;
    controlsOf(config).push(this);
  }

  /** What the control holds when the dialog opens. */
  get initial(): Value {
    return undefined;
  }

  /** Controls that this one has added to the dialog; they are checked and remembered after all others. */
  get made(): baseElement[] {
    return [];
  }

  /** The markup that a dialog puts into its page. */
  abstract get content(): string;

  /** Called once the markup stands in the page. */
  placed() {}

  /** Takes what the dialog can work on, when it opens. */
  fillContent() {}

  /** Called whenever the dialog has appeared. */
  opened() {}

  get element(): HTMLElement | null {
    return document.getElementById(this.id);
  }

  /** Whether the user can fill in the control; another one may have switched it off. */
  get isUsable(): boolean {
    return !this.element?.closest('[inert]');
  }

  /** Reads the page. */
  protected read(): Value {
    return undefined;
  }

  getVal(): Value {
    return this.element ? this.read() : undefined;
  }

  plain(value: Value): Plain {
    return value as Plain;
  }

  /** What a dialog of the program gets; nothing from a control that is not in the page. */
  get given(): unknown {
    const value = this.getVal();
    return value === undefined ? undefined : this.plain(value);
  }

  /** The R text that a template gets, by the `no` that it asks for. */
  rTexts(value: Value, dataset: string): Record<string, string | undefined> {
    const { no, extraction, wrapped } = this.options;
    return value === undefined || no === undefined
      ? {}
      : { [no]: wrap(transform(value, extraction, dataset), wrapped) };
  }

  /** What keeps the dialog from running, as far as this control sees. */
  protected refusal(): Refusal | undefined {
    return undefined;
  }

  /** Whether the dialog may run; says why not. */
  async canExecute(_dialog?: unknown): Promise<boolean> {
    const refusal = this.refusal();
    if (refusal) await showErrorBox(refusal.title, refusal.text);
    return !refusal;
  }

  /** Gives the keyboard to the control, and shows it where a panel or a tab hides it. */
  focus() {
    const { element } = this;
    element?.closest('details')?.setAttribute('open', '');
    const tab = element?.closest('[role=tabpanel]')?.id;
    if (tab) document.getElementById(`${tab}_tab`)?.click();
    element?.focus();
  }

  /** Back to how the dialog opens. */
  clearContent() {}

  /** What a result remembers of the control. */
  record(): unknown {
    return undefined;
  }

  /** Takes a remembered state, which may come from somebody else's document. */
  replay(_state: unknown) {}

  /** Takes items that are dropped on the control or come by its arrow. */
  take(_items: HTMLElement[], _event?: DragEvent) {}

  /** Takes the value of an R expression; `false` when it has no use for one. */
  fill(_content: unknown): boolean {
    return false;
  }
}

/** A message about a control: text before its label, the label in quotes, and text after it. */
export const aboutLabel = (before: string, label = '', after = '') =>
  `${before} "${label}"${after && ` ${after}`}`;

/** Marks what takes the whole width, as its text would fill many short lines otherwise. */
export const lengthMark = (label = '', most = 100) => label.length > most && 'long';

/** A label above its control, with a star when it must be filled. */
export function field(control: baseElement, inner: Markup): string {
  const { label, required, style = '' } = control.options;
  return html`<div class="field ${lengthMark(label)} ${style}">${caption(control.id, label, required)}${inner}</div>`
    .text;
}

export const caption = (target: string, label = '', required = false) =>
  label !== '' && html`<label ${attributes({ for: target })}>${labelText(label, required)}</label>`;

/** Where a label goes on from naming its control to how it is filled in. */
const remark = /\s\(|\s-\s|(?<=\w{4})[.:]\s|\s(?:for )?e\.g\b|(?<=,)\sspecify\s/i;

/** The text of a label, with its remark set apart; the star of what must be filled stays with the last word. */
export function labelText(text: string, required = false): Markup {
  const [name = ''] = text.split(remark, 1);
  const rest = text.slice(name.length);
  return html`${name}${rest && html`<span class="remark">${rest}</span>`}${required && html`\u00a0<span class="required">*</span>`}`;
}

export const signal = (element: Element, event: 'input' | 'change') =>
  element.dispatchEvent(new Event(event, { bubbles: true }));
