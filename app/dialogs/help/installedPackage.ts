import { comboBox } from '../base';

/** One of the packages that R finds. */
export const installedPackage = () =>
  comboBox({
    label: 'Select an installed R package',
    required: true,
    fill: 'unique(rownames(installed.packages(lib.loc=NULL,noCache=TRUE)))',
  });
