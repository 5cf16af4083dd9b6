import { multivariateAnova } from './multivariate';

export const discriminant = multivariateAnova({
  id: 'discriminant',
  title: 'Discriminant Analysis',
  name: 'Discriminant',
  icon: 'ti-arrows-split',
  model: 'KivoDiscriminantModel',
  test: 'discriminant',
});
