import { addresses, version } from '../../../config.json';

interface Addresses {
  /** The newest release of the companion package; its checksum stands beside it, as `….sha256`. */
  companionPackage: string;
  /** Videos and pages for beginners, by title. */
  gettingStarted: Record<string, string>;
  /** The list of all dialogs. */
  dialogs: string;
  /** An e-mail address. */
  support: string;
  site: string;
}

export const { companionPackage, gettingStarted, dialogs, support, site }: Addresses = addresses;
export { version };
