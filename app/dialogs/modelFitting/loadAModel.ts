import { defineDialog, fileOpenControl, labelVar, rString } from '../base';

export const loadAModel = defineDialog({
  id: 'loadAModel',
  title: 'Load Models from a file',
  name: 'Load Models',
  icon: 'ti-folder-open',
  datasetRequired: false,
  splitProcessing: false,

  page: {
    label1: labelVar({
      label:
        'All the models in the file specified will be loaded into memory. Note: If you have existing models with the same name, they will be overwritten.',
    }),
    label2: labelVar({ label: 'A model can hold code. Load models only from people whom you trust.' }),
    importResp: fileOpenControl({ label: 'Select a file to load models from', required: true }),
  },

  code: ({ importResp }) => `KivoLoadModels(${rString(importResp)})`,

  help: {
    title: 'Load Models',
    r: "help(load, package='base')",
    body: `
**Description**

Brings back the models of a file that Save Models has written, under the names that they had. Whatever else the file holds is
loaded too, but for functions and what has the name of an open dataset.

**Usage**

    KivoLoadModels("models.RData")

**Package**

Kivora`,
  },
});
