import { aboutOneModel, regressions, showFit } from './oneModel';

export const BIC = aboutOneModel({
  id: 'BIC',
  title: 'BIC',
  name: 'BIC',
  icon: 'ti-letter-b',
  ...regressions,
  code: (model) => showFit(model, `c(BIC = KivoBIC(KivoFinalModel(${model})))`),
  help: {
    of: 'BIC',
    package: 'stats',
    description: `
Weighs how well a model fits against how many coefficients it needs for that (the Bayesian information criterion). Each
coefficient counts for more than in the AIC, and the more so the more rows there are.`,
    usage: 'BIC(model)',
    results: `
One number. Of several models that are fitted to the same rows, the one with the smallest is the most plausible.`,
  },
});
