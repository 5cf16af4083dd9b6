import { aboutOneModel, showFit } from './oneModel';

export const pseudoRSquared = aboutOneModel({
  id: 'pseudoRSquared',
  title: 'Pseudo R Squared',
  name: 'Pseudo R Squared',
  icon: 'ti-square-root',
  classes: ['glm', 'polr', 'multinom'],
  kinds:
    'Generalized linear models (glm), Multinomial Log-Linear Models (multinom), Ordered Logistic Or Probit Regression (polr)',
  tuned: false,
  code: (model) => showFit(model, `KivoPseudoRSquared(${model})`, 'pseudo-R2 measures'),
  help: {
    of: 'logLik',
    package: 'stats',
    description: `
Tells how much better a model fits than one that knows nothing but the mean. Models of levels and counts have no R-squared
as linear ones have; these measures stand in for it.`,
    usage: 'KivoPseudoRSquared(model)',
    results: `
- The log-likelihoods of the model and of the one without terms, and the chi-squared statistic of their difference
- McFadden: from 0.2 on the fit is good
- Cox and Snell: like R-squared, but it can't reach 1
- Nagelkerke: the same, stretched so that a perfect model has 1`,
  },
});
