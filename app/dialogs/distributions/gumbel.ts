import { densityPlot } from './densityPlot';
import type { Distribution } from './distribution';
import { samples } from './samples';
import { probabilities, quantiles } from './valueLists';

const gumbel: Distribution = {
  name: 'Gumbel',
  id: 'gumbel',
  icon: 'ti-ripple-up',
  r: 'gumbel',
  package: 'RcmdrMisc',
  parameters: {
    location: { label: 'Location', value: '0' },
    scale: { label: 'Scale', value: '1', accepts: 'positive' },
  },
  about: `
The Gumbel distribution describes extremes, such as the highest water level of each year. The location is the most likely
value; the larger the scale, the further apart the values lie.`,
};

export const gumbelDistributionPlot = densityPlot(gumbel);
export const gumbelProbabilities = probabilities(gumbel);
export const gumbelQuantiles = quantiles(gumbel);
export const sampleGumbelDistribution = samples(gumbel);
