import type { Distribution } from './distribution';
import { massPlot } from './massPlot';
import { pointProbabilities } from './pointProbabilities';
import { samples } from './samples';
import { quantiles, tailProbabilities } from './valueLists';

const poisson: Distribution = {
  name: 'Poisson',
  id: 'poisson',
  icon: 'ti-fish',
  r: 'pois',
  parameters: {
    lambda: { label: 'Mean', value: '1', accepts: 'notNegative' },
  },
  about: `
The Poisson distribution describes how often something happens in a given time or place when it may happen at any moment
alike, such as calls in an hour. Its mean is also its variance.`,
};

export const poissonDistributionPlot = massPlot(poisson, 'x');
export const poissonProbabilities = pointProbabilities(poisson, () => '0:6');
export const poissonQuantiles = quantiles(poisson, 'varvals');
export const poissonTailProbabilities = tailProbabilities(poisson);
export const samplePoissonDistribution = samples(poisson);
