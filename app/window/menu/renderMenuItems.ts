import type { Button, Chapter, Entry } from '../../shared/menu';
import type { DialogSource, RibbonButton, RibbonItem } from './record';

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
  const shown = (button: Button): RibbonButton[] => {
    if (typeof button === 'string') return find(button).map((entry) => ({ key: button, ...entry }));
    const { name: key } = button;
    return [{ key, ...button, ...('children' in button && { children: button.children.flatMap(find) }) }];
  };
  return menu.map(({ tab, name, icon, buttons = [] }) => ({
    tab,
    name,
    icon,
    buttons: buttons.flatMap(shown),
  }));
}
