import { shapeTest, shapeTestHelp } from './shapeTest';

export const agostino = shapeTest({
  id: 'agostino',
  title: "D'Agostino test of skewness",
  name: "D'Agostino skewness test",
  icon: 'ti-trending-down',
  test: 'KivoAgostinoTest',
  help: {
    r: 'help(KivoAgostinoTest, package = Kivora)',
    body: shapeTestHelp(
      `
Tests whether a distribution is symmetric, as the normal one is. A skewness above 0 means that the tail to the right is the
longer one. The test needs 8 values.`,
      'KivoAgostinoTest',
      'longer tails to the right',
    ),
  },
});
