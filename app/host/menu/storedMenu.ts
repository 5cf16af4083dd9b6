import type { Button, Chapter, Group } from '../../shared/menu';

/** The module paths of the program's own dialogs begin so; those of others are whole paths. */
export const isOwn = (path: string) => path.startsWith('./');

export const nameOf = ({ name, tab }: Chapter) => name ?? tab;

const isGroup = (button: Button): button is Group => typeof button === 'object' && 'children' in button;

/** The module paths in a chapter, also those in its groups. */
export const dialogsIn = ({ buttons = [] }: Chapter): string[] =>
  buttons.flatMap((button) => (isGroup(button) ? button.children : typeof button === 'string' ? button : []));

/** A new chapter stands before the last one, which holds the tools. */
export const addChapter = (menu: Chapter[], chapter: Chapter) => menu.toSpliced(-1, 0, chapter);

const inChapter = (menu: Chapter[], tab: string, change: (buttons: Button[]) => Button[]): Chapter[] =>
  menu.map((chapter) =>
    chapter.tab === tab ? { ...chapter, buttons: change(chapter.buttons ?? []) } : chapter,
  );

/** Puts a dialog at the end of the chapter of that name; one that is there already stays where it is. */
export function addMenuItem(menu: Chapter[], path: string, chapter: Pick<Chapter, 'tab' | 'name'>) {
  const there = menu.find((known) => nameOf(known) === nameOf(chapter));
  if (!there) return addChapter(menu, { ...chapter, buttons: [path] });
  return dialogsIn(there).includes(path) ? menu : inChapter(menu, there.tab, (buttons) => [...buttons, path]);
}

/** Takes a dialog out of the menu. A group stays, also when it becomes empty. */
export const removeMenuItem = (menu: Chapter[], path: string) =>
  mapDialogs(menu, (known) => (known === path ? undefined : known));

/** Goes through all module paths of a menu; those that become nothing are left out. */
export function mapDialogs(menu: Chapter[], change: (path: string) => string | undefined): Chapter[] {
  const each = (path: string) => change(path) ?? [];
  const changed = (button: Button) => {
    if (typeof button === 'string') return each(button);
    return isGroup(button) ? { ...button, children: button.children.flatMap(each) } : button;
  };
  return menu.map((chapter) => ({ ...chapter, buttons: (chapter.buttons ?? []).flatMap(changed) }));
}

/** Tells a button from the others of its chapter, wherever it stands. */
const keyOf = (button: Button) => (typeof button === 'string' ? button : button.name);

/** Puts a button before another one of its chapter, or at the end. */
export const moveMenuItem = (menu: Chapter[], tab: string, key: string, before?: string) =>
  inChapter(menu, tab, (buttons) => {
    const moved = buttons.find((button) => keyOf(button) === key);
    if (!moved || key === before) return buttons;
    const others = buttons.filter((button) => button !== moved);
    const at = others.findIndex((button) => keyOf(button) === before);
    return others.toSpliced(at < 0 ? others.length : at, 0, moved);
  });
