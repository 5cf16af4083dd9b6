import { defineDialog, labelVar, r, rString, selectVar } from '../base';

export const loadDatasetFromPackage = defineDialog({
  id: 'loadDatasetFromPackage',
  title: 'Load a Dataset from a R Package',
  name: 'Load Dataset',
  icon: 'ti-package-import',
  splitProcessing: false,

  page: {
    // What it is filled with is a choice, too, so that the datasets follow.
    selectAPackage: selectVar({
      label: 'Select a R package from which to load a dataset',
      fill: "c('All_Installed_Packages', sort(.packages(all.available = TRUE)))",
      onselect_r: {
        selectADataset: (name) => `KivoGetDatasetNameTitle(package = c(${rString(name, "'")}))`,
      },
    }),
    label1: labelVar({
      label:
        'If the R Package is not available, go to Tools> Package> Install R Package from CRAN to install it.',
    }),
    selectADataset: selectVar({ label: 'Select a dataset to load in the grid', required: true }),
    label2: labelVar({
      label: "If you don't see a dataset in the dropdown, the package selected does not contain the dataset.",
    }),
  },

  makes: ({ selectADataset }) => ({ datasets: [selectADataset.replace(/ \[.*/, '')] }),

  code({ selectADataset }) {
    const name = `KivoGetDatasetNameFromPackageDatasetList(${rString(selectADataset)})`;
    return r`
      KivoLoadRpkgDataset(
        datasetname = ${name},
        datasetobj = ${name},
        RPkgName = KivoGetPackageNameFromPackageDatasetList(${rString(selectADataset)}))
      KivoLoadRefresh(${name})
    `;
  },

  help: {
    r: "help(data,package='utils')",
    body: `
**Description**

Many R packages bring datasets along, as examples. This dialog lists them and opens one in the grid.

**Usage**

    data(list = character(), package = NULL)

**Arguments**

- \`list\`: the names of the datasets
- \`package\`: the packages to look in; by default all that are installed

**Details**

The dataset opens under its own name. One that is open under this name is replaced.

**Value**

A dataset in the grid.

**Examples**

    data(mtcars, package = "datasets")

**Package**

utils

**Help**

For more, run \`help(data, package='utils')\`.`,
  },
});
