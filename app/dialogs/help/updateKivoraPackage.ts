import { CannotRun, checkbox, defineDialog, labelVar, r, rString } from '../base';
import { companionPackage } from './addresses';
import { needWriteAccess } from './writeAccess';

export const updateKivoraPackage = defineDialog({
  id: 'updateKivoraPackage',
  title: 'Update Kivora R Package',
  name: 'Update Kivora R Package',
  icon: 'ti-refresh-dot',

  page: {
    acknowledge0: labelVar({
      label: `NOTE 1: DON'T EXECUTE THIS DIALOG UNLESS INSTRUCTED TO DO SO BY THE KIVORA
TECHNICAL SUPPORT TEAM.`,
    }),
    label1: labelVar({
      label: 'NOTE 2: You need write access to the location below to update the Kivora Package.',
    }),
    label2: labelVar({ fill: '.libPaths()[1]' }),
    acknowledge: labelVar({
      label:
        'NOTE 3: You must restart the Kivora Statistics application after successfully installing the Kivora package.',
    }),
    ack_check: checkbox({
      label: 'Click the checkbox to acknowledge you have read the messages above',
    }),
  },

  async before({ label2, ack_check }) {
    if (!companionPackage)
      throw new CannotRun('Nothing to update from', 'config.json gives no address for "companionPackage".');
    await needWriteAccess(label2);
    if (!ack_check)
      throw new CannotRun(
        'File Permission Error',
        'You need to click the checkbox to confirm that you have read the message to restart the application',
      );
  },

  // The session goes on with the package that it has loaded: the link to the window hangs on it.
  code: ({ label2 }) => r`
    local({
      archive <- file.path(tempdir(), basename(${rString(companionPackage)}))
      download.file(${rString(companionPackage)}, archive, mode = "wb")
      download.file(${rString(`${companionPackage}.sha256`)}, paste0(archive, ".sha256"))
      published <- tolower(scan(paste0(archive, ".sha256"), "", n = 1, quiet = TRUE))
      if (as.character(openssl::sha256(readBin(archive, "raw", file.size(archive)))) != published) {
        stop("The archive is not the one that was published, so it was not installed.")
      }
      install.packages(archive, lib = ${rString(label2)}, repos = NULL, type = "source", Kivopackageinstall = TRUE)
    })
  `,
});
