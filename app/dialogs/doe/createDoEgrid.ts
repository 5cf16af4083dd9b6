import {
  checkbox,
  defineDialog,
  input,
  labelVar,
  newDataset,
  quoted,
  r,
  rString,
  typedTexts,
  when,
} from '../base';

/** There is no factor I, which stands for the mean. */
const letters = [...'ABCDEFGHJKLMNOPQRSTUVWXYZa'];

const count = (label: string, value: string) =>
  input({
    label,
    value,
    placeholder: value,
    type: 'numeric',
    whole: true,
    allow_spaces: true,
    required: true,
  });

export const createDoEgrid = defineDialog({
  id: 'createDoEgrid',
  title: 'Auto generate factor details that can be used to create a Design of Experiment',
  name: 'Create DoE factor details',
  icon: 'ti-table-plus',
  datasetRequired: false,
  splitProcessing: false,

  page: {
    datasetname: newDataset('Factor detail table name', 'DoEfactorTable'),
    numOfVars: count('Number of factors', '5'),
    numOfFactorLevels: count('Maximum number of levels among factors', '2'),
    factorLevels: input({
      label: "Level values separated by a comma - example: -1, 1, 'string1', 2, 0",
      value: '-1,1',
      placeholder: '-1,1',
      allow_spaces: true,
      required: true,
    }),
    chkbxAutofill: checkbox({ label: 'Auto fill levels', state: 'checked' }),
    label1: labelVar({
      label: 'Ignore the following option - dataset clean up option for later use',
      h: 6,
    }),
    convertFactorToCharInt: checkbox({
      label:
        'For the active dataset selected - convert all columns of factor type to character or integer (and when this option is selected, all the above options on this UI will be ignored)',
    }),
  },

  code({ datasetname, numOfVars, numOfFactorLevels, factorLevels, ...chosen }, context) {
    if (chosen.convertFactorToCharInt) {
      const { dataset } = context;
      return r`
        ${dataset} <- KivoDOEPlainColumns(${dataset})
        KivoLoadRefresh(${rString(dataset)})
      `;
    }
    const levels = typedTexts(factorLevels).map((level) =>
      Number.isNaN(Number(level)) ? rString(level) : level,
    );
    const factors = Number(numOfVars);
    return r`
      ${datasetname} <- KivoDOESetupFactorDataGrid(
        num_factors = ${factors},
        num_factor_levels = ${Number(numOfFactorLevels)},
        factor_levels = c(${levels}),
        autofil_levels = ${chosen.chkbxAutofill})
      ${when(factors <= letters.length, `names(${datasetname}) <- c(${quoted(letters.slice(0, factors))})`)}
      KivoLoadRefresh(${rString(datasetname)})
    `;
  },

  help: {
    title: 'Auto generate factor details',
    body: `
**Description**

Makes the table that every new design starts from: a column for each factor of the experiment, with its levels one below
the other.

Say how many factors there are, how many levels the largest one has, and what the levels are. Then change the table in the
grid: type other levels, rename the factors, or clear cells of those with fewer levels.

Up to 26 factors are called by letters, without the I, which stands for the mean in tables of effects. More are called F1,
F2 and so on.`,
  },
});
