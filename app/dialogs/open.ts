import { findDialog } from '../controls/modal';
import { getKey } from '../window/runRecords';
import { isDefinition } from './base/define';
import { definedModal } from './base/definedModal';
import * as userPage from './base/userPage';
import { dialogs } from './index';

export { updateModalHandler } from '../controls/fills';

/** The dialog with this id; its module is loaded when it is first asked for. */
async function dialog(id: string) {
  const listed = Object.values(dialogs).find(({ entry }) => entry.modal === id);
  if (findDialog(id) || !listed) return findDialog(id);
  Object.assign(window, userPage);
  const definition = Object.values(await listed.load()).find(isDefinition);
  if (definition) new definedModal(definition).render();
  return findDialog(id);
}

export const openDialog = async (id: string) => (await dialog(id))?.show();

/** Shows a dialog as it was when it made a result group. */
export const reopenDialog = async (id: string, groupId: string) =>
  (await dialog(id))?.reopen(getKey('modals', groupId) ?? {});
