import { shapeTest, shapeTestHelp } from './shapeTest';

export const Anscombe = shapeTest({
  id: 'Anscombe',
  title: 'Anscombe-Glynn test of kurtosis',
  name: 'Anscombe-Glynn kurtosis test',
  icon: 'ti-chart-area-line',
  test: 'KivoAnscombeTest',
  help: {
    r: 'help(KivoAnscombeTest, package = Kivora)',
    body: shapeTestHelp(
      `
Tests whether the tails of a distribution are as heavy as those of a normal one, which has the kurtosis 3. It works best
with 20 values or more.`,
      'KivoAnscombeTest',
      'heavier tails',
    ),
  },
});
