import { baseElement, type ControlOptions, type DialogConfig } from './control';
import { attributes, html, Markup } from './markup';
import type { ActiveTab, Value } from './values';

interface TabOptions {
  no: string;
  label: string;
  state?: 'active' | '';
  /** A text for the dialog's own code. */
  r_value?: string;
  /** The markup of the pane. */
  content?: string;
}

interface TabsOptions extends ControlOptions {
  tabs: TabOptions[];
  /** Shows the tabs alone. */
  invisible?: boolean;
}

/** Makes a tab the active one of its row, and shows its pane in place of the others. */
export function showTab(chosen: Element) {
  for (const tab of chosen.parentElement?.children ?? []) {
    tab.classList.toggle('active', tab === chosen);
    tab.ariaSelected = String(tab === chosen);
    const pane = document.getElementById(tab.getAttribute('aria-controls') ?? '');
    if (pane) pane.hidden = tab !== chosen;
  }
}

/** Tabs with a pane each; the dialog's code asks which one is active. */
export class tabsView extends baseElement<TabsOptions, string> {
  readonly tabs: TabOptions[];

  constructor(config: DialogConfig, options: TabsOptions) {
    super(config, options);
    this.tabs = options.tabs;
  }

  get content(): string {
    const { tabs, invisible, style = '' } = this.options;
    const buttons = tabs.map((tab, index) => {
      const marks = {
        id: `${this.paneId(tab)}_tab`,
        class: `tab${tab.state === 'active' ? ' active' : ''}`,
        'aria-selected': String(tab.state === 'active'),
        'aria-controls': this.paneId(tab),
        'el-index': index,
        'el-group': `${this.config.id}_${tab.no}`,
        'r-value': tab.r_value,
      };
      return html`<button type="button" role="tab" ${attributes(marks)}>${tab.label}</button>`;
    });
    const panes = tabs.map((tab) => {
      const marks = { id: this.paneId(tab), class: 'tab-body', hidden: tab.state !== 'active' };
      return html`<div role="tabpanel" ${attributes(marks)}>${new Markup(tab.content ?? '')}</div>`;
    });
    return html`<div class="dialog-tabs ${style}">
      <div role="tablist" ${attributes({ id: this.id, class: 'tabs', 'kv-type': 'tab' })}>${buttons}</div>
      <div ${attributes({ id: `${this.id}_content`, hidden: invisible })}>${panes}</div>
    </div>`.text;
  }

  private paneId(tab: TabOptions) {
    return `${this.id}_${tab.no}`;
  }

  private get buttons() {
    return [...(this.element?.querySelectorAll<HTMLElement>('[role=tab]') ?? [])];
  }

  private get active() {
    return this.buttons.find((button) => button.classList.contains('active'));
  }

  override placed() {
    for (const button of this.buttons) button.addEventListener('click', () => showTab(button));
  }

  /** An attribute of the active tab: "el-index", "el-group" or "r-value". */
  getActive(attribute: string): string | undefined {
    return this.active?.getAttribute(attribute) ?? undefined;
  }

  override get initial() {
    const index = this.tabs.findIndex(({ state }) => state === 'active');
    return this.value(Math.max(index, 0));
  }

  private value(index: number): ActiveTab {
    const tab = this.tabs[index];
    return { index, group: `${this.config.id}_${tab?.no}`, r: tab?.r_value ?? '' };
  }

  protected override read() {
    const index = this.buttons.indexOf(this.active as HTMLElement);
    return index < 0 ? undefined : this.value(index);
  }

  /** The `no` of the active tab. */
  override plain(value: Value) {
    return this.tabs[(value as ActiveTab).index]?.no ?? '';
  }

  override record() {
    return { state: this.buttons.indexOf(this.active as HTMLElement) };
  }

  override replay(state: unknown) {
    this.buttons[Number((state as { state?: unknown } | null)?.state)]?.click();
  }
}
