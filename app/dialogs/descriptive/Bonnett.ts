import { shapeTest, shapeTestHelp } from './shapeTest';

export const Bonnett = shapeTest({
  id: 'Bonnett',
  title: "Bonett-Seier test of Geary's kurtosis",
  name: 'Bonett-Seier kurtosis test',
  icon: 'ti-chart-bubble',
  test: 'KivoBonettTest',
  help: {
    r: 'help(KivoBonettTest, package = Kivora)',
    body: shapeTestHelp(
      `
Tests whether the tails of a distribution are as heavy as those of a normal one. It compares the mean distance of the values
from their mean, tau, with the standard deviation, and so depends less on a few outliers than other tests of kurtosis.`,
      'KivoBonettTest',
      'heavier tails',
    ),
  },
});
