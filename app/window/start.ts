import type { Handlers } from '../shared/link';
import type { WindowCalls } from '../shared/messages';
import { joinHost, send } from './host';

joinHost({} as Handlers<WindowCalls>);
await send('pageReady');
const { path, entries } = await send('listFolder', {});
document.body.textContent = `${path}: ${entries.length} entries`;
