import { send } from '../../window/host';
import { CannotRun } from '../base';

/** R installs packages into folders that may belong to somebody else. */
export async function needWriteAccess(folder: string) {
  if (folder && (await send('mayWriteInto', { folder }))) return;
  throw new CannotRun(
    'File Permission Error',
    `You need write access to "${folder}" to be able to install a R package. Please relaunch the application after you have elevated your permissions, or choose another library path`,
  );
}
