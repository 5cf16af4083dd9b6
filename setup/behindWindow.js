// What the set-up left for later, done while the program is open. It tells the host how far it is.
import { constants, setPriority } from 'node:os';
import { installComing } from './cran.js';

// The person's own work comes first.
setPriority(constants.priority.PRIORITY_BELOW_NORMAL);
await installComing((status) => process.send?.(status));
