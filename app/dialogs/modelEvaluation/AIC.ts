import { aboutOneModel, regressions, showFit } from './oneModel';

export const AIC = aboutOneModel({
  id: 'AIC',
  title: 'AIC',
  name: 'AIC',
  icon: 'ti-letter-a',
  ...regressions,
  code: (model) => showFit(model, `c(AIC = AIC(KivoFinalModel(${model})))`),
  help: {
    of: 'AIC',
    package: 'stats',
    description: `
Weighs how well a model fits against how many coefficients it needs for that (Akaike's information criterion). It says
nothing by itself; compare the values of several models that are fitted to the same rows.`,
    usage: 'AIC(model)',
    results: 'One number. The model with the smallest one is likely to predict best.',
  },
});
