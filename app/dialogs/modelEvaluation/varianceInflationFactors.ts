import { aboutOneModel, regressions, showFit } from './oneModel';

export const varianceInflationFactors = aboutOneModel({
  id: 'varianceInflationFactors',
  title: 'Variance Inflation Factors',
  name: 'VIF',
  icon: 'ti-arrows-maximize',
  ...regressions,
  code: (model) => showFit(model, `KivoVarianceInflation(${model})`, 'Variance-inflation factors'),
  help: {
    of: 'vif',
    package: 'car',
    description: `
Tells which terms of a model say much the same as others. Their coefficients are uncertain, because the model can't tell
which of them has the effect.`,
    usage: 'KivoVarianceInflation(model)',
    results: `
By what factor the variance of each coefficient is larger than if its term had nothing to do with the others. 1 is the best;
above 5 or 10 consider leaving a term out. Factors with several levels have a generalized factor (GVIF); compare the last
column, squared.`,
  },
});
