import { send } from './host';

/** Makes what the core modules export known to every script of the page. */
export async function importPackages() {
  for (const address of await send('listModules')) {
    try {
      Object.assign(window, await import(address));
    } catch (error) {
      console.warn(`Can't load the module ${address}`, error);
    }
  }
}
