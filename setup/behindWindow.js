// What the set-up left for later, done while the program is open. It tells the host how far it is.
import { writeFileSync } from 'node:fs';
import { constants, setPriority } from 'node:os';
import { installComing } from './cran.js';

// The person's own work comes first, also where the memory doesn't suffice for both.
setPriority(constants.priority.PRIORITY_BELOW_NORMAL);
try {
  writeFileSync('/proc/self/oom_score_adj', '1000');
} catch {
  // Only Linux has it.
}
await installComing((status) => process.send?.(status));
