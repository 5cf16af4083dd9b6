import { anyVariable, defineDialog, dstVariable, newDataset, r, rString, srcVariableList } from '../base';

export const expandDataByWeights = defineDialog({
  id: 'expandDataByWeights',
  title: 'Expand Weights',
  name: 'Expand',
  icon: 'ti-copy-plus',
  splitProcessing: false,

  head: { datasetname: newDataset('Name of the dataset with weights expanded') },
  left: { content_var: srcVariableList({ action: 'move' }) },
  right: {
    destination: dstVariable({
      label: 'Enter column that contains the weights',
      filter: anyVariable,
      required: true,
    }),
  },

  code: ({ datasetname, destination }, { dataset }) => r`
    KivoLoadRefresh(${rString(datasetname)}, load.dataframe = KivoSetWeight(
      weights = ${rString(destination)}, data = ${rString(dataset)}, newdata = ${rString(datasetname)}))
  `,

  help: {
    r: 'help(KivoSetWeight, package = Kivora)',
    body: `
**Description**

Makes a dataset in which every row stands as many times as its weight says.

**Usage**

    KivoSetWeight(weights = "count", data = "cases", newdata = "people")

**Arguments**

- \`weights\`: the variable with the weights, which are whole numbers; a row with the weight 0 is left out
- \`data\`: the name of the dataset
- \`newdata\`: the name of the new dataset

**Package**

Kivora`,
  },
});
