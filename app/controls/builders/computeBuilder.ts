import { labelText } from '../control';
import { paletteMarkup, wirePalette } from './palette';
import { textBuilder } from './textBuilder';

/** A text area for an R expression, under the palette of functions. */
export class computeBuilder extends textBuilder {
  protected get name() {
    return `"${this.options.label}"`;
  }

  protected get header() {
    return labelText(this.options.label ?? '', this.options.required);
  }

  protected get buttons() {
    return paletteMarkup(this.id);
  }

  override placed() {
    super.placed();
    const palette = this.builder?.querySelector<HTMLElement>('.palette');
    if (palette) wirePalette(palette);
  }
}
