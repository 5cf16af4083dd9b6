import './dialogs.css';
import type { FilledControl } from '../shared/backend';
import type { DialogSource } from '../window/menu/record';
import { dialogs } from './index';

/** What dialogs are made of is loaded with the first one that opens. */
const framework = () => import('./open');

/** The ribbon's way to the dialogs. */
export const dialogSource: DialogSource = {
  entryOf(path) {
    const listed = dialogs[path];
    if (!listed) throw new Error(`There is no dialog "${path}".`);
    return listed.entry;
  },
  open: async (id) => (await framework()).openDialog(id),
};

export const reopenDialog = async (id: string, groupId: string) =>
  (await framework()).reopenDialog(id, groupId);

/** Gives a control of a dialog what R answered. */
export const fillControl = async ({ element_id, content }: FilledControl) =>
  (await framework()).updateModalHandler(element_id, content);
