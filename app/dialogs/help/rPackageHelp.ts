import { defineDialog, rString } from '../base';
import { installedPackage } from './installedPackage';

export const rPackageHelp = defineDialog({
  id: 'rPackageHelp',
  title: 'R Package Help',
  name: 'R Package Help',
  icon: 'ti-package',
  page: { packageName: installedPackage() },
  code: ({ packageName }) => `help(package = ${rString(packageName, "'")})`,

  help: {
    r: 'help()',
    body: `
**Description**

Shows what a package says of itself, and the list of its help pages.

**Usage**

    help(package = 'stats')`,
  },
});
