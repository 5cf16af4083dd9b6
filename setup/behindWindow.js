// What the set-up left for later, done while the program is open. It tells the host how far it is.
import { writeFileSync } from 'node:fs';
import { constants, setPriority } from 'node:os';
import process from 'node:process';
import { installComing } from './cran.js';

// The person's own work comes first, also where the memory doesn't suffice for both.
setPriority(constants.priority.PRIORITY_BELOW_NORMAL);
try {
  writeFileSync('/proc/self/oom_score_adj', '1000');
} catch {
  // Only Linux has it.
}
// While another program installs them, this one only waits, and need not outlive its window.
process.once('disconnect', () => process.exit());
await installComing((status) => process.send?.(status));
