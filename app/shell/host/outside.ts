import { spawn } from 'node:child_process';

const openers: Partial<Record<NodeJS.Platform, [program: string, ...before: string[]]>> = {
  darwin: ['open'],
  win32: ['rundll32', 'url.dll,FileProtocolHandler'],
};

/** Hands an address or a file to the system's own program for it. */
export function openWithSystem(target: string): Promise<void> {
  const [program, ...before] = openers[process.platform] ?? ['xdg-open'];
  return new Promise((opened, failed) => {
    const opener = spawn(program, [...before, target], { stdio: 'ignore', detached: true });
    opener.on('error', () => failed(new Error(`There is no program here that opens ${target}.`)));
    // Some openers stay as long as what they have opened.
    setTimeout(opened, 2000).unref();
    opener.on('exit', (code) => (code ? failed(new Error(`Nothing here opens ${target}.`)) : opened()));
    opener.unref();
  });
}

/** An address that may leave the program: nothing that runs or reads something on this machine. */
export function isWebAddress(target: string): boolean {
  return URL.canParse(target) && ['http:', 'https:', 'mailto:'].includes(new URL(target).protocol);
}
