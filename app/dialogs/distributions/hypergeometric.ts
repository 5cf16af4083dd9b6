import { type Distribution, titled } from './distribution';
import { massPlot } from './massPlot';
import { pointProbabilities } from './pointProbabilities';
import { samples } from './samples';
import { quantiles, tailProbabilities } from './valueLists';

const hypergeometric: Distribution = {
  name: 'Hypergeometric',
  id: 'hypergeometric',
  icon: 'ti-bowl',
  r: 'hyper',
  parameters: {
    m: { label: 'm (number of white balls in the urn)', value: '1', short: 'm', accepts: 'count' },
    n: { label: 'n (number of black balls in the urn)', value: '1', short: 'n', accepts: 'count' },
    k: { label: 'k (number of balls drawn from the urn)', value: '1', short: 'k', accepts: 'count' },
  },
  conflict: ({ m, n, k }) =>
    Number(k) > Number(m) + Number(n) && 'There are not as many balls in the urn as shall be drawn.',
  about: `
The hypergeometric distribution describes how many white balls one draws from an urn without putting any back. It suits
samples that are a good part of everything there is.`,
};

export const hypergeometricDistributionPlot = {
  ...massPlot(hypergeometric, 'Number of White Balls in Sample'),
  ...titled(hypergeometric, 'Hypergeometric Distribution'),
};
export const hypergeometricProbabilities = pointProbabilities(
  hypergeometric,
  ({ m, n, k }) => `max(0, ${k} - ${n}):min(${m}, ${k})`,
);
export const hypergeometricQuantiles = quantiles(hypergeometric, 'varvals');
export const hypergeometricTailProbabilities = tailProbabilities(hypergeometric);
export const sampleHypergeometricDistribution = samples(hypergeometric);
