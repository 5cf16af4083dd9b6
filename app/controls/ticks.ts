import {
  aboutLabel,
  baseElement,
  type ControlOptions,
  controlsOf,
  lengthMark,
  type Refusal,
  signal,
} from './control';
import { attributes, html } from './markup';
import type { Value } from './values';

export interface TickOptions extends ControlOptions {
  /** "checked" when it is ticked at first. */
  state?: 'checked' | '';
  /** The `no`s of controls that can only be used while this one is ticked. */
  dependant_objects?: string[];
}

/** What a check box and a radio button share: a tick, and controls that follow it. */
export abstract class tick<Options extends TickOptions, Plain> extends baseElement<Options, Plain> {
  protected abstract readonly type: 'checkbox' | 'radio';
  protected abstract readonly kind: string;
  /** Begins the message about a dependant that is still empty. */
  protected abstract readonly about: Refusal;

  override get element() {
    return super.element as HTMLInputElement | null;
  }

  get content(): string {
    const { label, state, style = '' } = this.options;
    const box = attributes({
      id: this.id,
      type: this.type,
      'kv-type': this.kind,
      checked: state === 'checked',
      ...this.marks,
    });
    // In half the width it would fill several lines, and the choice beside it would sink to the last of them.
    const length = lengthMark(label, 45);
    return html`<label class="check ${length} ${style}"><input ${box}><span>${label}</span></label>`.text;
  }

  /** Further attributes of the input. */
  protected get marks(): Record<string, string> {
    return {};
  }

  override placed() {
    this.element?.addEventListener('change', () => this.renderDependants());
  }

  override opened() {
    const isDependant = !!this.element && surroundings(this.element).classList.contains('dependant');
    const classes = isDependant ? ['dependant', 'further'] : ['dependant'];
    for (const { element } of this.dependants) if (element) surroundings(element).classList.add(...classes);
    this.renderDependants();
  }

  private get dependants() {
    const numbers = this.options.dependant_objects ?? [];
    return numbers.flatMap((no) => controlsOf(this.config).filter((control) => control.options.no === no));
  }

  /** Lets the dependants be used while this is ticked; a text box is emptied when it no longer can. */
  renderDependants() {
    const usable = !!this.element?.checked && this.isUsable;
    for (const dependant of this.dependants) {
      const { element } = dependant;
      if (!element) continue;
      if ('disabled' in element) element.disabled = !usable;
      surroundings(element).inert = !usable;
      if (!usable && isTextBox(element)) element.value = '';
      if (dependant instanceof tick) dependant.renderDependants();
    }
  }

  /** A dependant that must hold something before the dialog runs. */
  private get missing(): baseElement | undefined {
    if (!this.options.required || !this.element?.checked) return undefined;
    const isEmpty = (box: Element) =>
      box.matches('input[type=text], input[type=number]') && (box as HTMLInputElement).value === '';
    return this.dependants.find(({ element }) => element && isEmpty(element));
  }

  protected override refusal() {
    const { title, text } = this.about;
    const after = 'requires another control to be populated to proceed';
    return this.missing && { title, text: aboutLabel(text, this.options.label, after) };
  }

  override focus() {
    if (this.missing) this.missing.focus();
    else super.focus();
  }

  protected set(checked: boolean) {
    if (!this.element) return;
    this.element.checked = checked;
    signal(this.element, 'change');
  }

  override clearContent() {
    this.set(this.options.state === 'checked');
  }
}

/** The control with its label. */
const surroundings = (element: Element) =>
  element.closest<HTMLElement>('.field, .check') ?? (element as HTMLElement);

const isTextBox = (element: Element): element is HTMLInputElement => element.matches('input[type=text]');

interface CheckboxOptions extends TickOptions {
  /** "valuebox": the value is one of the two texts instead of TRUE or FALSE. */
  kv_type?: 'checkbox' | 'valuebox';
  true_value?: string;
  false_value?: string;
}

export class checkbox extends tick<CheckboxOptions, boolean> {
  protected readonly type = 'checkbox';
  protected readonly about = { title: 'Checkbox rule violation', text: 'Checkbox with label:' };

  protected get kind() {
    return this.options.kv_type ?? 'checkbox';
  }

  private value(ticked: boolean): Value {
    if (this.kind === 'checkbox') return ticked;
    return ticked ? this.options.true_value : this.options.false_value;
  }

  override get initial() {
    return this.value(this.options.state === 'checked');
  }

  protected override read() {
    return this.value(!!this.element?.checked);
  }

  override plain(value: Value) {
    return value === this.value(true);
  }

  override record() {
    return this.element?.checked;
  }

  override replay(state: unknown) {
    this.set(state === true);
  }
}
