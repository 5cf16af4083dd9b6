import { aboutOneModel, broomTable, tidiedModels } from './oneModel';

export const parameterLevelStats = aboutOneModel({
  id: 'parameterLevelStats',
  title: 'Parameter Level Estimates',
  name: 'Parameter Estimates',
  icon: 'ti-list-numbers',
  ...tidiedModels,
  code: (model) => broomTable('tidy', model, `Parameter Level Statistics for model ${model}`),
  help: {
    of: 'tidy',
    package: 'broom',
    description: 'Lists what a model has estimated, with the same columns for each kind of model.',
    usage: 'broom::tidy(model)',
    results: `
A row for each term: its estimate, the standard error, the test statistic and the p-value, as far as this kind of model has
them.`,
  },
});
