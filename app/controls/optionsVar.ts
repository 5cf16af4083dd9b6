import { baseElement, type ControlOptions, type DialogConfig } from './control';
import { attributes, html, Markup } from './markup';

interface PanelOptions extends ControlOptions {
  /** The panel's title; "Options" unless given. */
  name?: string;
  content: { readonly content: string }[];
}

/** A panel that folds controls away. */
export class optionsVar extends baseElement<PanelOptions, undefined> {
  /** Holds the options, too: there a dialog that assembles its own code finds the controls of the panel. */
  override readonly config: DialogConfig & PanelOptions;

  constructor(config: DialogConfig, options: PanelOptions) {
    super(config, options);
    this.config = { ...config, ...options };
  }

  get content(): string {
    const { name = 'Options', content, style = '' } = this.options;
    return html`<details ${attributes({ id: this.id, class: `option-panel ${style}` })}>
      <summary>${name}</summary>
      <div class="option-body">${new Markup(content.map((control) => control.content).join(''))}</div>
    </details>`.text;
  }
}
