/**
 * The controls as definitions use them: the classes that user dialogs call, with the same options. A control's
 * `no` is its key in the page.
 */
import * as kit from '../../controls/classes';
import type { baseElement, ControlOptions, DialogConfig, FillCommands } from '../../controls/control';
import type { DropDownOptions } from '../../controls/dropDowns';
import type { SourceListOptions } from '../../controls/lists/sourceLists';
import type { RadioOptions } from '../../controls/radioButton';
import type { Add, Named, Page, Piece, Together, ValuesOf } from './define';

type Class<Options extends ControlOptions, Value> = new (
  config: DialogConfig,
  options: Options,
) => baseElement<ControlOptions, Value>;

/** Beside a control's own options: the R expression that fills it when the dialog opens. */
type Given<Options> = Omit<Options, 'no'> & { fill?: FillCommands[string] };

const control =
  <Options extends ControlOptions, Value>(Control: Class<Options, Value>) =>
  ({ fill, ...options }: Given<Options>): Named<Value> => ({
    make(config, key, add) {
      const made = new Control(config, { no: key, ...options } as unknown as Options);
      add(key, made, fill);
      return made;
    },
  });

export const input = control(kit.input);
export const inputSpinner = control(kit.inputSpinner);
export const checkbox = control(kit.checkbox);
export const advancedSlider = control(kit.advancedSlider);
export const sliderVariable = control(kit.sliderVariable);
export const colorInput = control(kit.colorInput);
export const fileOpenControl = control(kit.fileOpenControl);
export const fileSaveControl = control(kit.fileSaveControl);
export const labelVar = control(kit.labelVar);
export const preVar = control(kit.preVar);
export const markdownVar = control(kit.markdownVar);
export const dstVariable = control(kit.dstVariable);
export const dstVariableList = control(kit.dstVariableList);
export const wrapControl = control(kit.wrapControl);
export const comboBoxWithChilderen = control(kit.comboBoxWithChilderen);
export const computeBuilder = control(kit.computeBuilder);
export const switchCase = control(kit.switchCase);
export const repMeasuresCTRL = control(kit.repMeasuresCTRL);

const formulas = control(kit.formulaBuilder);

/** Random effects need a mixed model, which dialogs in files of their own may fit as well. */
export const formulaBuilder = (options: Parameters<typeof formulas>[0]) =>
  formulas({ mixed: false, ...options });

const variables = control<SourceListOptions, undefined>(kit.srcVariableList);
const datasets = control<SourceListOptions, undefined>(kit.srcDataSetList);

export const srcVariableList = (options: SourceListOptions = {}) => variables(options);
export const srcDataSetList = (options: SourceListOptions = {}) => datasets(options);

type Chosen<Several> = Several extends true ? string[] : string;

const dropDowns = { comboBox: control(kit.comboBox), selectVar: control(kit.selectVar) };

export const comboBox = <Several extends boolean = false>(
  options: Given<DropDownOptions> & { multiple?: Several },
) => dropDowns.comboBox(options) as Named<Chosen<Several>>;
export const selectVar = (options: Given<DropDownOptions>) => dropDowns.selectVar(options) as Named<string>;

/** One button of the group `no`, which gives the value. */
export const radioButton = <const Group extends string>(
  options: Omit<RadioOptions, 'increment'> & { no: Group },
): Piece<Record<Group, string>> => ({
  make(config, key, add) {
    const made = new kit.radioButton(config, { increment: key, ...options });
    add(key, made);
    return made;
  },
});

const makeAll = (page: Page, config: DialogConfig, add: Add) =>
  Object.entries(page).map(([key, piece]) => piece.make(config, key, add));

/** Controls beside each other instead of below. */
export const sideBySide = <const Inner extends Page>(content: Inner): Piece<ValuesOf<Inner>> => ({
  make(config, _key, add) {
    const made = makeAll(content, config, add).map((control) => control.content);
    return { content: `<div class="side-by-side">${made.join('')}</div>` };
  },
});

/** A panel that folds controls away; they give their values like all others. */
export const optionsVar = <const Inner extends Page>(options: {
  name?: string;
  content: Inner;
}): Piece<ValuesOf<Inner>> => ({
  make(config, key, add) {
    const content = makeAll(options.content, config, add);
    const made = new kit.optionsVar(config, { ...options, no: key, content });
    add(key, made);
    return made;
  },
});

type Tabs = Record<string, { label: string; content: Page }>;

type InTabs<Given extends Tabs> = Together<
  { [Key in keyof Given]: ValuesOf<Given[Key]['content']> }[keyof Given]
>;

/** Tabs by their keys; the first one is active at first, and the key of the active one is the value. */
export const tabsView = <const Given extends Tabs>(
  tabs: Given,
): Piece<{ '': keyof Given } & InTabs<Given>> => ({
  make(config, key, add) {
    const shown = Object.entries(tabs).map(([no, tab], at) => ({
      no,
      label: tab.label,
      state: at ? ('' as const) : ('active' as const),
      content: makeAll(tab.content, config, add)
        .map((control) => control.content)
        .join(''),
    }));
    const made = new kit.tabsView(config, { no: key, tabs: shown });
    add(key, made);
    return made;
  },
});
