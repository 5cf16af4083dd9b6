import { baseElement, type ControlOptions, signal } from './control';

/** A control whose page element has a text for its value. */
export abstract class valueBox<
  Options extends ControlOptions & { value?: string | number },
> extends baseElement<Options, string> {
  override get initial() {
    return String(this.options.value ?? '');
  }

  override get element() {
    return super.element as HTMLInputElement | null;
  }

  protected override read(): string {
    return this.element?.value ?? '';
  }

  protected set(text: string) {
    if (!this.element) return;
    this.element.value = text;
    signal(this.element, 'input');
  }

  override clearContent() {
    this.set(this.initial);
  }

  override record() {
    return this.read();
  }

  override replay(state: unknown) {
    if (typeof state === 'string') this.set(state);
  }
}
