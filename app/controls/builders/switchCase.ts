import type { EditorView } from '@codemirror/view';
import { hasOpenComma } from '../../shared/rText';
import { showErrorBox } from '../../shell/page/boxes';
import { element, icon } from '../../shell/page/element';
import { codeEditor, replaceText } from '../../window/code/codeEditor';
import { aboutComma } from '../../window/frame/numbers';
import { aboutLabel, baseElement, type ControlOptions, labelText, shownControls } from '../control';
import { acceptDrops } from '../lists/dragging';
import { variableOf } from '../lists/items';
import { attributes, html } from '../markup';
import { transform, type Value } from '../values';
import { place } from './additions';
import { behindName, type ConditionRow, insertPiece, nestConditions, readConditions } from './conditions';
import { activeOperator, deactivate, paletteMarkup, switchOperator, wirePalette } from './palette';
import { additionFor } from './textBuilder';

interface Row {
  place: HTMLElement;
  /** IF and THEN, or ELSE alone. */
  cells: EditorView[];
}

const textOf = (cell: EditorView | undefined) => cell?.state.doc.toString() ?? '';

/** A chain of conditions: IF/THEN rows and at most one ELSE, whose cells are small code editors. */
export class switchCase extends baseElement<ControlOptions, ConditionRow[]> {
  private rows: Row[] = [];
  /** The cell that the palette writes into: the one that had the keyboard last. */
  private marked?: EditorView;

  get content(): string {
    const { label = '', required } = this.options;
    return html`<div class="field switch-case wide">
      <div class="switch-case-header">
        <label>${labelText(label, required)}</label>
        <button type="button" class="button" data-add="if"><i class="ti ti-plus"></i>add condition</button>
        <button type="button" class="button" data-add="else"><i class="ti ti-plus"></i>add else</button>
      </div>
      ${paletteMarkup(this.id)}
      <div ${attributes({ id: this.id, class: 'switch-case-rows', 'kv-type': 'switchcase' })}></div>
    </div>`.text;
  }

  private get block() {
    return this.element?.closest('.switch-case');
  }

  private get palette() {
    return this.block?.querySelector<HTMLElement>('.palette') as HTMLElement;
  }

  override placed() {
    this.block?.querySelector('[data-add=if]')?.addEventListener('click', () => this.addCondition());
    this.block?.querySelector('[data-add=else]')?.addEventListener('click', () => this.addElse());
    wirePalette(this.palette);
    this.palette.addEventListener('click', (event) => this.press(event, false));
    this.palette.addEventListener('dblclick', (event) => this.press(event, true));
    this.marked = this.addCondition().cells[0];
  }

  /** Here a second click on an operator switches it off, and its text goes into the cell as it stands. */
  private press({ target }: Event, twice: boolean) {
    const button = (target as Element).closest<HTMLElement>('button.formula-btn');
    if (!button) return;
    if (twice !== button.hasAttribute('inserts')) {
      const cell = this.marked;
      if (!cell) return;
      this.write(cell, cell.state.selection.main.head, button.getAttribute('val') ?? '');
      cell.focus();
    } else if (!twice) {
      const active = button.classList.contains('activated');
      deactivate(this.palette);
      switchOperator(button, !active);
    }
  }

  private write(cell: EditorView, at: number, piece: string) {
    const { text, cursor } = insertPiece(textOf(cell), at, piece);
    replaceText(cell, text);
    cell.dispatch({ selection: { anchor: cursor } });
  }

  addCondition(): Row {
    const last = this.rows.at(-1);
    const before = last?.cells.length === 1 ? last : undefined;
    return this.addRow(['IF', 'THEN'], before);
  }

  addElse(): Row | undefined {
    if (this.rows.some((row) => row.cells.length === 1)) {
      void showErrorBox('Conditional Compute Error', 'Only one else statement allowed');
      return undefined;
    }
    return this.addRow(['ELSE']);
  }

  private addRow(names: string[], before?: Row): Row {
    const remove = element(
      'button',
      { type: 'button', className: 'icon-button', ariaLabel: 'Remove' },
      icon('ti-trash'),
    );
    const captions = names.map((name) => element('div', { className: 'part' }, element('span', {}, name)));
    const row: Row = {
      place: element('div', { className: 'condition' }, ...captions, remove),
      cells: captions.map((caption) => this.makeCell(caption)),
    };
    remove.addEventListener('click', () => this.remove(row));
    this.rows.splice(before ? this.rows.indexOf(before) : this.rows.length, 0, row);
    this.element?.insertBefore(row.place, before?.place ?? null);
    return row;
  }

  private makeCell(parent: HTMLElement): EditorView {
    const cell = codeEditor({ parent, language: 'r', wrap: true });
    cell.contentDOM.ariaLabel = parent.textContent;
    cell.dom.addEventListener('focusin', () => {
      this.marked = cell;
    });
    acceptDrops(cell.dom, { take: (items, event) => this.dropInto(cell, items, event) });
    return cell;
  }

  private dropInto(cell: EditorView, items: HTMLElement[], event?: DragEvent) {
    cell.focus();
    const text = textOf(cell);
    const under = event && cell.posAtCoords({ x: event.clientX, y: event.clientY });
    const at = behindName(text, under ?? text.length);
    const addition = additionFor(activeOperator(this.palette), items.map(variableOf));
    // Behind a name, it is joined to that and not to what follows.
    const beside = /[\p{L}\p{N}._]$/u.test(text.slice(0, at)) ? text.slice(0, at) : text;
    if (addition) this.write(cell, at, place(addition, beside, at, 'piece'));
  }

  private remove(row: Row) {
    this.rows = this.rows.filter((other) => other !== row);
    row.place.remove();
    for (const cell of row.cells) {
      if (this.marked === cell) this.marked = undefined;
      cell.destroy();
    }
  }

  override get initial() {
    return JSON.stringify([{ switch: '', case: '' }]);
  }

  protected override read() {
    const written = this.rows.map(({ cells: [first, second] }) =>
      second ? { switch: textOf(first), case: textOf(second) } : { else: textOf(first) },
    );
    return JSON.stringify(written);
  }

  override plain(value: Value) {
    return readConditions(value);
  }

  override rTexts(value: Value) {
    const { no, extraction } = this.options;
    return no === undefined ? {} : { [no]: transform(nestConditions(readConditions(value)), extraction) };
  }

  protected override refusal() {
    const rows = this.plain(this.read());
    const empty = (part: 'switch' | 'case' | 'else') =>
      rows.some((row) => (row as Record<string, string>)[part] === '');
    const refuse = (title: string, before: string, after = 'needs to be populated to proceed') => ({
      title,
      text: aboutLabel(before, this.options.label, after),
    });
    const within = (what: string) =>
      refuse('Input rule violation', `${what} condition within the control with label:`);
    if (empty('switch')) return within('An if');
    if (empty('case')) return within('A then');
    if (empty('else')) return within('An else');
    if (rows.flatMap(Object.values).some(hasOpenComma))
      return refuse('Input rule violation', 'A condition within the control with label:', aboutComma);
    if (this.options.required && !rows.length)
      return refuse('Conditional input rule violation', 'Conditional input with label:');
    return undefined;
  }

  /** Begins with what is still empty. */
  override focus() {
    super.focus();
    const cells = this.rows.flatMap((row) => row.cells);
    (cells.find((cell) => !textOf(cell)) ?? cells[0])?.focus();
  }

  private show(rows: ConditionRow[]) {
    for (const row of [...this.rows]) this.remove(row);
    for (const row of rows) {
      const texts = 'switch' in row ? [row.switch, row.case] : [row.else];
      const cells = ('switch' in row ? this.addCondition() : this.addElse())?.cells ?? [];
      for (const [at, cell] of cells.entries()) replaceText(cell, texts[at] ?? '');
    }
  }

  override clearContent() {
    this.show([{ switch: '', case: '' }]);
  }

  override record() {
    return this.read();
  }

  override replay(state: unknown) {
    this.show(readConditions(state));
  }
}

const builder = (id: string) => shownControls.get(id) as unknown as switchCase | undefined;

export const addRowToSwitchCase = (id: string) => builder(id)?.addCondition();

export const addElseToSwitchCase = (id: string) => builder(id)?.addElse();
