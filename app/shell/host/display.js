// Plain JavaScript, because the set-up asks as well.
import { argv, env, platform } from 'node:process';

/** Whether windows can be opened here; else the program serves its window to other browsers. */
export const hasDisplay = () =>
  !argv.includes('--serve') && (platform !== 'linux' || !!(env.DISPLAY || env.WAYLAND_DISPLAY));
