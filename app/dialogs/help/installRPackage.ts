import { comboBox, defineDialog, input, labelVar, quoted, r, rString } from '../base';
import { needWriteAccess } from './writeAccess';

export const installRPackage = defineDialog({
  id: 'installRPackage',
  title: 'Install R Package(s)',
  name: 'Install R Package(s)',
  icon: 'ti-package-import',

  page: {
    instruction_text: labelVar({
      label: `NOTE: R package names are case sensitive. You can install multiple package names by using , as a separator
Example 1: foreign
Example 2: foreign, car, MASS`,
    }),
    package_name: input({
      label: 'Please enter the name(s) of one or more package(s) separated by comma',
      required: true,
      allow_spaces: true,
    }),
    instruction_text1: labelVar({
      label:
        'NOTE: You must have write access to the path selected below, else relaunch the application by selecting the run as administrator option',
    }),
    installPath: comboBox({
      label: 'Select the R library path where the R package will get installed',
      required: true,
      fill: "unique(c(gsub('\\\\', '/', Sys.getenv('R_LIBS_USER'), fixed = TRUE), .libPaths()))",
    }),
    repository: input({
      label:
        'Enter the URL of the CRAN repository, the default installs from the CRAN mirror closest to you.',
      required: true,
      allow_spaces: true,
      // R's own list begins with the address that leads to a mirror nearby.
      fill: 'getCRANmirrors(local.only = TRUE)$URL[1]',
    }),
  },

  before: ({ installPath }) => needWriteAccess(installPath),

  code({ package_name, installPath, repository }) {
    const packages = package_name.replace(/\s/g, '').split(',').filter(Boolean);
    return r`
      local({
        packages <- c(${quoted(packages)})
        # R goes on with those that it has loaded.
        in_use <- intersect(packages, loadedNamespaces())
        install.packages(
          pkgs = packages,
          lib = ${rString(installPath)},
          repos = ${rString(repository.trim())},
          Kivopackageinstall = TRUE)
        for (name in setdiff(packages, in_use)) library(name, character.only = TRUE)
        for (name in setdiff(in_use, .packages())) attachNamespace(name)
        if (length(in_use)) message("Restart R to use the new ", toString(in_use), ".")
      })
    `;
  },

  help: {
    r: 'help(install.packages)',
    body: `
**Description**

Fetches R packages, with all that they need, from a CRAN repository and attaches them.

**Usage**

    install.packages(c('foreign', 'car'))

**Arguments**

- \`pkgs\`: the names of the packages
- \`lib\`: the library path that they go into
- \`repos\`: the address of the repository

**Package**

utils`,
  },
});
