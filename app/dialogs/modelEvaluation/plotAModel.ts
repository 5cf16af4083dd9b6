import { aboutOneModel, linearModels } from './oneModel';

export const plotAModel = aboutOneModel({
  id: 'plotAModel',
  title: 'Plot A Model',
  name: 'Plot a Model',
  icon: 'ti-chart-dots',
  ...linearModels,
  code: (model) => `plot(KivoFinalModel(${model}))`,
  help: {
    of: 'plot.lm',
    package: 'stats',
    description: 'Draws four plots that show whether a model suits the data.',
    usage: 'plot(model)',
    results: `
- Residuals against fitted values: they should scatter evenly around zero. A bend says that a term is missing
- Normal Q-Q: residuals that are normally distributed follow the line
- Scale-location: a rising line says that the residuals grow with the fitted values
- Residuals against leverage: a point beyond the dashed lines pulls strongly at the result`,
  },
});
