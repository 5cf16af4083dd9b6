import { asking, type Distribution, titled } from './distribution';
import { massPlot } from './massPlot';
import { pointProbabilities } from './pointProbabilities';
import { samples } from './samples';
import { quantiles, tailProbabilities } from './valueLists';

const geometric: Distribution = {
  name: 'Geometric',
  id: 'geometric',
  icon: 'ti-stairs-down',
  r: 'geom',
  parameters: {
    prob: {
      label: 'Probabilities of success',
      value: '0.5',
      short: 'Probability of success',
      accepts: 'probability',
    },
  },
  about: `
The geometric distribution describes how often something fails before it succeeds for the first time.`,
};

export const geometricDistribution = {
  ...massPlot(
    asking(geometric, { prob: { label: 'Probability of success' } }),
    'Number of Failures until Success',
  ),
  id: 'geometricDistribution',
  ...titled(geometric, 'Geometric Distribution'),
};
export const geometricProbabilities = pointProbabilities(geometric, () => '0:10');
export const geometricQuantiles = quantiles(geometric, 'varvals');
export const geometricTailProbabilities = tailProbabilities(geometric, '3, .5');
export const sampleGeometricDistribution = samples(asking(geometric, { prob: { label: 'Probability' } }));
