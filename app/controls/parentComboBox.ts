import { aboutLabel, type ControlOptions, type DialogConfig } from './control';
import { comboBox } from './dropDowns';
import { html, Markup } from './markup';

interface ParentComboBoxOptions extends ControlOptions {
  /** The `no` of the second list. */
  nochild: string;
  /** The entries of the first list, each with those that the second then offers. */
  options: { name: string; value: string[] }[];
  /** Several entries of the second list may be chosen. */
  multiple?: boolean;
}

/** Two lists, where the choice in the first decides what the second offers. */
export class comboBoxWithChilderen extends comboBox {
  private readonly child: comboBox;
  private readonly kids: Map<string, string[]>;

  constructor(config: DialogConfig, { nochild, options, multiple, ...own }: ParentComboBoxOptions) {
    const [first] = options;
    super(config, { ...own, options: options.map(({ name }) => name), default: first?.name });
    this.kids = new Map(options.map(({ name, value }) => [name, value]));
    this.child = new comboBox(config, {
      no: nochild,
      name: own.label,
      options: first?.value,
      multiple,
      extraction: own.extraction,
    });
  }

  get child_id() {
    return this.child.id;
  }

  override get content(): string {
    return html`<div class="side-by-side">${new Markup(super.content + this.child.content)}</div>`.text;
  }

  override placed() {
    super.placed();
    this.element?.addEventListener('change', () => this.renderChild());
  }

  /** Has the second list offer what belongs to the choice in the first. */
  renderChild() {
    this.child.show(this.kids.get(this.read()[0] ?? '') ?? []);
  }

  override getVal() {
    return [...this.read(), ...((this.child.getVal() as string[] | undefined) ?? [])];
  }

  override plain(value: string[]) {
    return value;
  }

  protected override refusal() {
    if (!this.options.required || this.getVal().length > 1) return undefined;
    const text = 'A selection needs to be made in the Combobox with label:';
    return { title: 'Combobox rule violation', text: aboutLabel(text, this.options.label) };
  }

  override clearContent() {
    super.clearContent();
    this.child.clearContent();
    this.renderChild();
  }

  override record() {
    const { selected, texts } = this.child.record();
    return { ...super.record(), kid_id: this.child_id, kid_selected: selected, kid_texts: texts };
  }

  override replay(state: unknown) {
    super.replay(state);
    const { kid_selected, kid_texts } = (state ?? {}) as Record<string, unknown>;
    this.child.replay({ selected: kid_selected, texts: kid_texts });
  }
}
