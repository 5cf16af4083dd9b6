import type { DialogConfig, FillCommands } from '../../controls/control';
import type { DialogContent } from '../../controls/dialogMarkup';
import type { ControlTable } from './baseModal';
import type { Context, Definition, Page } from './define';

export type Values = Record<string, unknown>;

/** Turns a definition into what every dialog is made from: its configuration, controls and layout. */
export function construct(definition: Definition) {
  const {
    id,
    title,
    splitProcessing,
    head,
    page,
    left,
    right,
    bottom,
    widths = [],
    checkFirst = [],
  } = definition;
  const fills: FillCommands = {};
  const config: DialogConfig = {
    id,
    label: title,
    modalType: page ? 'one' : 'two',
    splitProcessing,
    pre_start_r: fills,
  };
  const made: ControlTable = {};
  const place = (part?: Page) =>
    part &&
    Object.entries(part).map(([key, piece]) =>
      piece.make(config, key, (name, el, fill) => {
        if (Object.hasOwn(made, name)) throw new Error(`The dialog "${id}" has two controls "${name}".`);
        made[name] = { el };
        if (fill) fills[name] = fill;
      }),
    );
  const content: DialogContent = {
    head: place(head),
    items: place(page),
    left: place(left),
    right: place(right),
    bottom: place(bottom),
    sizeleft: widths[0],
    sizeright: widths[1],
  };
  const first = Object.fromEntries(checkFirst.map((key) => [key, made[key]]));
  return { config, content, objects: { ...first, ...made } as ControlTable };
}

/** What the dialog's code gets: each control's value by its name, as `read` finds it. */
export function valuesOf(
  objects: ControlTable,
  read: (control: ControlTable[string]['el']) => unknown,
): Values {
  const found = Object.entries(objects).map(([key, { el }]) => [el.options.no ?? key, read(el)]);
  return Object.fromEntries(found.filter(([, value]) => value !== undefined));
}

/** The R texts of a dialog for these values; controls that are left out hold what they hold at first. */
export const writeCode = (
  definition: Definition,
  values: Values,
  context: Context,
  typed = typedIn(definition, values, context),
): string[] => [definition.code?.(values as never, context, typed) ?? []].flat();

export const typedIn = (definition: Definition, values: Values, context: Context) =>
  definition.typed?.(values as never, context) ?? '';

/** What a dialog holds where nothing but this has been filled in, without a page. */
export function filledIn(definition: Definition, given: Values): Values {
  const { objects } = construct(definition);
  const initial = valuesOf(objects, (control) => {
    return control.initial === undefined ? undefined : control.plain(control.initial);
  });
  return { ...initial, ...given };
}

/** As `writeCode`, without a page: for whoever wants to know the R text alone. */
export const writeCodeFor = (definition: Definition, given: Values, context: Partial<Context> = {}) =>
  writeCode(definition, filledIn(definition, given), {
    dataset: 'Dataset1',
    columns: [],
    plotTheme: '',
    ...context,
  });
