import { changeBkslashToFrwdslash } from '../shared/paths';
import { rString } from '../shared/rText';
import { showErrorBox } from '../shell/page/boxes';
import { pickPath } from '../shell/page/pickers';
import { send } from '../window/host';
import { aboutLabel, type ControlOptions, field, type Refusal } from './control';
import { attributes, html } from './markup';
import { valueBox } from './valueBox';
import type { Value } from './values';

interface FileOptions extends ControlOptions {
  /** "folder" picks a folder; a file otherwise. */
  type?: 'folder';
}

/** A path that only its button fills. */
export abstract class pathBox extends valueBox<FileOptions> {
  protected abstract readonly button: string;
  protected abstract pick(): Promise<string | null>;

  protected get kind() {
    return this.options.type ?? 'file';
  }

  get content(): string {
    const box = attributes({ id: this.id, 'kv-type': 'file', disabled: true });
    const button = attributes({ id: `${this.id}_btn`, class: 'button' });
    return field(
      this,
      html`<div class="path-box"><input type="text" ${box}>
        <button type="button" ${button}>${this.button}</button></div>`,
    );
  }

  override placed() {
    document.getElementById(`${this.id}_btn`)?.addEventListener('click', () => this.choose());
  }

  async choose() {
    const path = await this.pick();
    if (path !== null) this.set(changeBkslashToFrwdslash(path));
  }

  /** Templates put the path between quotes of their own. */
  override rTexts(value: Value, dataset: string) {
    return super.rTexts(typeof value === 'string' ? rString(value).slice(1, -1) : value, dataset);
  }

  protected override refusal(): Refusal | undefined {
    if (!this.options.required || this.read() !== '') return undefined;
    const text = aboutLabel('Field with label:', this.options.label, 'needs to be populated to proceed');
    return { title: 'Input field rule violation', text };
  }
}

export class fileOpenControl extends pathBox {
  protected get button() {
    return `Choose ${this.kind}`;
  }

  protected pick() {
    return pickPath({ kind: this.options.type ?? 'open', title: 'Open File', button: 'Open' });
  }

  override async canExecute(dialog?: unknown) {
    if (!(await super.canExecute(dialog))) return false;
    const path = this.read();
    if (!path) return true;
    const { kind } = await send('findPath', { folder: '/', typed: path });
    if (kind === 'file' || kind === 'folder') return true;
    await showErrorBox(
      'File input field rule violation',
      aboutLabel('The file input field with label:', this.options.label, "contains path that doesn't exists"),
    );
    return false;
  }
}

export class fileSaveControl extends pathBox {
  protected get button() {
    return `Specify or select a ${this.kind}`;
  }

  protected pick() {
    return pickPath({
      kind: this.options.type ?? 'save',
      title: 'Specify a file name or select a file to save selected model(s) to',
      button: 'Save',
      filters: [{ name: 'R Data Format', extensions: ['RData'] }],
    });
  }
}
