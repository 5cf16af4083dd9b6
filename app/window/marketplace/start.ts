import './marketplace.css';
import type { Ribbon } from '../../shared/menu';
import type { DialogSource } from '../menu/record';

/** The Dialog Marketplace, which is loaded when it is first opened. */
export function marketplace(dialogs: DialogSource, showRibbon: (ribbon: Ribbon) => unknown) {
  const load = async () => (await import('./panel')).makePanel(dialogs, showRibbon);
  let panel: ReturnType<typeof load> | undefined;
  return async () => {
    panel ??= load();
    await (await panel).show();
  };
}
