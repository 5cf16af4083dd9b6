import { findLevels } from './levels';
import { type Place, TextEditor, type Typed } from './textEditor';

/** More than anyone scrolls through; typing finds the others. */
const mostShown = 500;

/** A list of the factor's levels below the cell, narrowed down by what is typed. */
export class FactorEditor extends TextEditor {
  private readonly list = document.createElement('div');
  private readonly levels: string[];

  constructor(args: Place) {
    super(args);
    this.levels = args.column.params.levels;
    this.input.placeholder = '-';
    this.input.role = 'combobox';
    this.input.ariaExpanded = 'true';
    this.list.className = 'menu level-list';
    this.list.role = 'listbox';
    this.list.popover = 'manual';
    document.body.append(this.list);
    this.list.showPopover();
    this.place();

    this.input.addEventListener('input', () => this.fill(this.input.value));
    this.input.addEventListener('keydown', (event) => this.take(event));
    // The press would take the focus from the cell before the click has chosen anything.
    this.list.addEventListener('mousedown', (event) => event.preventDefault());
    this.list.addEventListener('click', ({ target }) => {
      const item = (target as Element).closest('.menu-item');
      if (!item) return;
      this.input.value = item.textContent;
      args.commitChanges();
    });
  }

  override loadValue(row: string[]) {
    super.loadValue(row);
    this.fill('');
  }

  override retype(typed: Typed) {
    super.retype(typed);
    this.fill(typed.value === this.before ? '' : typed.value);
  }

  /** What is typed out or chosen; nothing when the field was cleared. R says why it takes no other text than a level. */
  override serializeValue(): string | undefined {
    return this.input.value || undefined;
  }

  override destroy() {
    this.list.remove();
    super.destroy();
  }

  private place() {
    const cell = this.args.container.getBoundingClientRect();
    const { style, offsetHeight } = this.list;
    const above = cell.bottom + offsetHeight > innerHeight && cell.top > innerHeight - cell.bottom;
    style.minWidth = `${cell.width + 3}px`;
    style.left = `${cell.left}px`;
    style.top = above ? '' : `${cell.bottom}px`;
    style.bottom = above ? `${innerHeight - cell.top}px` : '';
  }

  private fill(typed: string) {
    const found = findLevels(this.levels, typed).slice(0, mostShown);
    this.list.replaceChildren(
      ...found.map((level) => {
        const item = document.createElement('div');
        item.className = 'menu-item';
        item.role = 'option';
        item.textContent = level;
        return item;
      }),
    );
    const at = typed ? 0 : found.indexOf(this.before);
    this.point(this.list.children[Math.max(0, at)]);
    this.place();
  }

  private point(item: Element | null | undefined) {
    if (!item) return;
    this.pointed?.classList.remove('active');
    item.classList.add('active');
    item.scrollIntoView({ block: 'nearest' });
  }

  private get pointed() {
    return this.list.querySelector('.active');
  }

  private take(event: KeyboardEvent) {
    const { key } = event;
    if (key === 'ArrowDown' || key === 'ArrowUp') {
      this.point(
        key === 'ArrowDown' ? this.pointed?.nextElementSibling : this.pointed?.previousElementSibling,
      );
      event.stopPropagation();
    } else if (key === 'Enter' || key === 'Tab') this.complete();
  }

  private complete() {
    if (this.pointed && this.input.value) this.input.value = this.pointed.textContent;
  }
}
