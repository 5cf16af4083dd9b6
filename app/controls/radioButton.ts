import { getActiveDataset } from '../window/datasets/active';
import { controlsOf, type DialogConfig } from './control';
import { renderTemplate } from './template';
import { type TickOptions, tick } from './ticks';

export interface RadioOptions extends TickOptions {
  /** Names the group; its buttons give one value. */
  no: string;
  /** Tells this button apart in its group. */
  increment: string;
  value: string;
  /** A template over the dataset's name that is the value instead. */
  syntax?: string;
}

/** One button of a group. */
export class radioButton extends tick<RadioOptions, string> {
  override readonly id: string;
  protected readonly type = 'radio';
  protected readonly kind = 'radio';
  protected readonly about = { title: 'Radiobutton rule violation', text: 'Radiobutton with label:' };

  constructor(config: DialogConfig, options: RadioOptions) {
    super(config, options);
    this.id = `${config.id}_${options.no}_${options.increment}`;
  }

  private get group() {
    return `${this.config.id}_${this.options.no}`;
  }

  protected override get marks() {
    return { name: this.group, value: this.options.value };
  }

  private get buttons() {
    const inGroup = (control: unknown) => control instanceof radioButton && control.group === this.group;
    return controlsOf(this.config).filter(inGroup) as unknown as radioButton[];
  }

  override placed() {
    this.element?.addEventListener('change', () => {
      for (const button of this.buttons) button.renderDependants();
    });
    // The question that the group answers stands above it.
    let above = this.element?.closest('.check')?.previousElementSibling;
    while (above && !above.matches('.heading')) above = above.previousElementSibling;
    if (above) this.element?.setAttribute('aria-describedby', above.id);
  }

  private get syntax() {
    const name = getActiveDataset() ?? '';
    return this.options.syntax && renderTemplate(this.options.syntax, { dataset: { name } });
  }

  override get initial() {
    return this.options.state === 'checked' ? this.options.value : undefined;
  }

  /** The value of the whole group. */
  protected override read() {
    const chosen = this.buttons.find((button) => button.element?.checked);
    return chosen && (chosen.syntax || chosen.options.value);
  }

  override record() {
    return { state: !!this.element?.checked, syntax: this.syntax };
  }

  override replay(state: unknown) {
    this.set((state as { state?: unknown } | null)?.state === true);
  }
}

/** The value of the chosen button of a group, named by dialog id and `no`. */
export const getCheckedRadio = (group: string) =>
  document.querySelector<HTMLInputElement>(`input[name="${CSS.escape(group)}"]:checked`)?.value;
