import { multivariateAnova } from './multivariate';

export const MANOVA = multivariateAnova({
  id: 'MANOVA',
  title: 'Multivariate ANOVA',
  name: 'MANOVA',
  icon: 'ti-letter-m',
  model: 'KivoMANOVAModel',
  test: 'MANOVA',
});
