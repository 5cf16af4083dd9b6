import { type ControlOptions, field } from './control';
import { attributes, html } from './markup';
import { valueBox } from './valueBox';

interface ColorOptions extends ControlOptions {
  /** Such as "#BEBEBE". */
  value?: string;
}

/** A colour to choose. */
export class colorInput extends valueBox<ColorOptions> {
  get content(): string {
    const box = attributes({ id: this.id, 'kv-type': 'character', value: this.initial });
    return field(this, html`<input type="color" title="Click to select a color" ${box}>`);
  }
}
