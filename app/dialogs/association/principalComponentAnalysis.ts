import {
  checkbox,
  defineDialog,
  dstVariableList,
  input,
  labelVar,
  numeric,
  quoted,
  r,
  radioButton,
  rCall,
  rString,
  srcVariableList,
  ticked,
  when,
} from '../base';

export const principalComponentAnalysis = defineDialog({
  id: 'principalComponentAnalysis',
  title: 'Principal Component Analysis',
  name: 'Principal Components',
  icon: 'ti-vector',

  left: { content_var: srcVariableList({ action: 'move' }) },
  right: { destination: dstVariableList({ label: 'Select variables', filter: numeric, required: true }) },
  bottom: {
    label1: labelVar({ label: 'Select a correlation or covariance matrix', h: 6 }),
    Correlation: radioButton({ no: 'grp', label: 'Correlation matrix', value: 'TRUE', state: 'checked' }),
    Covariance: radioButton({ no: 'grp', label: 'Covariance matrix', value: 'FALSE' }),
    addToDataset: checkbox({
      label:
        'Add principal components to dataset. You must specify a prefix for the variable names and the number of components to add',
      required: true,
      dependant_objects: ['variablePrefix', 'noOfComponents'],
    }),
    variablePrefix: input({
      label: 'Enter a prefix for the components added to the dataset',
      type: 'character',
    }),
    noOfComponents: input({
      label: 'Enter the no of components to add to the dataset',
      type: 'numeric',
      whole: true,
      allow_spaces: true,
    }),
    screeplot: checkbox({ label: 'Screeplot' }),
  },

  code({ destination, grp, addToDataset, variablePrefix, noOfComponents, screeplot }, { dataset }) {
    const how = {
      vars: `c(${quoted(destination)})`,
      cor: grp,
      componentsToRetain: noOfComponents.trim(),
      prefixForComponents: variablePrefix && rString(variablePrefix),
      ...ticked({ generateScreeplot: screeplot }),
      dataset: rString(dataset),
    };
    return r`
      KivoPCARes <- ${rCall('KivoPrinCompAnalysis', how)}
      KivoFormat(KivoPCARes)
      ${when(addToDataset, `KivoLoadRefresh(${rString(dataset)})`)}
    `;
  },

  help: {
    r: 'help(princomp, package=stats)',
    body: `
**Description**

Sums many variables up in a few. The first component is the mix of all variables that varies most from row to row, the second
the one that varies most among those that have nothing to do with the first, and so on.

**Usage**

    KivoPrinCompAnalysis(vars = c("height", "weight", "age"), cor = TRUE, dataset = "people")

**Arguments**

- \`vars\`, \`dataset\`: the variables and the name of their dataset
- \`cor\`: TRUE gives all variables the same weight, FALSE more weight to those that vary more
- \`componentsToRetain\`, \`prefixForComponents\`: adds the values of so many components to the dataset, under names that begin
  with the prefix
- \`generateScreeplot\`: draws how much each component varies

**Value**

How much of the variance each component holds, and its loadings: how much of each variable it takes. The result stays in the R
session as \`KivoPCARes\`.

**Package**

Kivora, stats

**Help**

For more, run \`help(princomp, package = stats)\`.`,
  },
});
