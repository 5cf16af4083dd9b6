import type { Cases } from '../base/cases';

/** A CRAN repository with one package, and a library path to install it into. */
const repository = `people <- data.frame(x = 1)
folder <- "/tmp/kivora-case/src/contrib"
dir.create(file.path(folder, "helloKivora"), recursive = TRUE)
dir.create("/tmp/kivora-case/library")
writeLines(
  c("Package: helloKivora", "Version: 1.0", "Title: Hello", "Description: Hello.", "License: GPL-3", "Author: A",
    "Maintainer: A <a@example.org>"),
  file.path(folder, "helloKivora/DESCRIPTION"))
writeLines("", file.path(folder, "helloKivora/NAMESPACE"))
withr::with_dir(folder, tar("helloKivora_1.0.tar.gz", "helloKivora", "gzip"))
tools::write_PACKAGES(folder)
.libPaths(c("/tmp/kivora-case/library", .libPaths()))`;

export const cases: Cases = {
  rFunctionHelp: [
    { values: { rfuncName: 't.test' }, shows: "Student's t-Test" },
    { values: { rfuncName: 'dplyr::select()' }, shows: 'single table verbs' },
    { values: { rfuncName: 'KivoFormat' }, shows: 'Show a result as a table' },
    // Of a package that is not attached.
    { values: { rfuncName: 'survfit' }, shows: 'survival' },
  ],
  rPackageHelp: [{ values: { packageName: 'stats' }, shows: 'The R Stats Package' }],
  rPackageDetails: [{ values: { packageName: 'stats' }, shows: 'R statistical functions' }],
  rVersionDetails: [{ shows: 'version.string' }],
  rInstalledPackages: [
    { values: { allPackages: true }, shows: ['List of ALL Installed Packages', 'Kivora'] },
    { shows: 'You need to either select the checkbox' },
  ],
  installRPackage: [
    {
      data: repository,
      values: {
        package_name: ' helloKivora,',
        installPath: '/tmp/kivora-case/library',
        repository: 'file:///tmp/kivora-case',
      },
      holds: '"package:helloKivora" %in% search() && unlink("/tmp/kivora-case", TRUE) == 0',
    },
  ],
  updateKivoraPackage: [{ fails: 'config.json gives no address' }],
};
