import type { Chapter, Entry } from '../../shared/menu';
import type { DialogSource, EntryGroup, RibbonItem } from './record';

/** What the ribbon shows of each chapter. A dialog that can't be found is left out, and the rest stays. */
export function renderMenuItems(menu: Chapter[], entryOf: DialogSource['entryOf']): RibbonItem[] {
  const find = (path: string): Entry[] => {
    try {
      return [entryOf(path)];
    } catch (error) {
      console.warn(`Dialog not found (skipping the dialog) : ${path}`, error);
      return [];
    }
  };
  const shown = (button: NonNullable<Chapter['buttons']>[number]): (Entry | EntryGroup)[] => {
    if (typeof button === 'string') return find(button);
    if ('children' in button) return [{ ...button, children: button.children.flatMap(find) }];
    return [button];
  };
  return menu.map(({ tab, name, icon, buttons = [] }) => ({
    tab,
    name,
    icon,
    buttons: buttons.flatMap(shown),
  }));
}
