import { defineDialog, rString } from '../base';
import { installedPackage } from './installedPackage';

export const rPackageDetails = defineDialog({
  id: 'rPackageDetails',
  title: 'R Package Details',
  name: 'Package details',
  icon: 'ti-file-description',
  page: { packageName: installedPackage() },
  code: ({ packageName }) => `packageDescription(${rString(packageName, "'")})`,

  help: {
    r: "help(packageDescription, package='utils')",
    body: `
**Description**

Shows the version of a package, its authors, its licence and the packages that it needs.

**Usage**

    packageDescription('stats')

**Package**

utils`,
  },
});
