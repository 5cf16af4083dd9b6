import { aboutOneModel, broomTable, tidiedModels } from './oneModel';

export const modelLevelStatistics = aboutOneModel({
  id: 'modelLevelStatistics',
  title: 'Model Level Statistics',
  name: 'Model Statistics',
  icon: 'ti-gauge',
  ...tidiedModels,
  code: (model) => broomTable('glance', model, `Model Level Statistics for model ${model}`),
  help: {
    of: 'glance',
    package: 'broom',
    description: 'Sums up in one row how well a model fits.',
    usage: 'broom::glance(model)',
    results: `
Which figures there are depends on the kind of model. Often among them: R-squared, the share of the variance that is
explained; AIC, BIC and the deviance, which are smaller for a better model; and the number of rows.`,
  },
});
