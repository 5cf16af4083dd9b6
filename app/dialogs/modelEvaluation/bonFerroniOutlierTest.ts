import { aboutOneModel, linearModels } from './oneModel';

export const bonFerroniOutlierTest = aboutOneModel({
  id: 'bonFerroniOutlierTest',
  title: 'Bonferroni Outlier Test',
  name: 'Outlier Test',
  icon: 'ti-target-off',
  ...linearModels,
  code: (model) => `KivoFormat(car::outlierTest(KivoFinalModel(${model})))`,
  help: {
    of: 'outlierTest',
    package: 'car',
    description: `
Finds rows that are so far from what the model expects that chance alone hardly explains it. Among many rows one is always
far off; the Bonferroni p-value takes that into account.`,
    usage: 'car::outlierTest(model)',
    results: `
The rows with a Bonferroni p-value below 0.05, or else the one that is farthest off. Look at them before you drop them:
they may be mistakes, or what you were looking for.`,
  },
});
