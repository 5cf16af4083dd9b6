import {
  allModels,
  classFilter,
  comboBox,
  defineDialog,
  fileSaveControl,
  labelVar,
  quoted,
  rString,
} from '../base';

export const saveAModel = defineDialog({
  id: 'saveAModel',
  title: 'Save Models to a file',
  name: 'Save Models',
  icon: 'ti-device-floppy',
  splitProcessing: false,

  page: {
    label1: labelVar({
      label:
        'NOTE: The model will be saved to a file in the path selected below ONLY when you execute the dialog.',
    }),
    filterModels: classFilter(),
    modelSelection: comboBox({
      label: 'Select a model to save',
      multiple: true,
      required: true,
      fill: allModels,
    }),
    importResp: fileSaveControl({ label: 'Select a file to save a model to', required: true }),
  },

  code: ({ modelSelection, importResp }) =>
    `KivoSaveModels(c(${quoted(modelSelection)}), file = ${rString(importResp)})`,

  help: {
    title: 'Save Models',
    r: "help(save, package='base')",
    body: `
**Description**

Writes models of the session to a file in R's own format. Load Models brings them back, also in a later session or on another
machine. A file of that name is replaced.

**Usage**

    KivoSaveModels(c("model1", "model2"), file = "models.RData")

**Package**

Kivora

**Help**

R itself reads the file too: \`load("models.RData")\`.`,
  },
});
