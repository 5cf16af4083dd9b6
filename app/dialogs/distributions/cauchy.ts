import { densityPlot } from './densityPlot';
import type { Distribution } from './distribution';
import { samples } from './samples';
import { probabilities, quantiles } from './valueLists';

const cauchy: Distribution = {
  name: 'Cauchy',
  id: 'cauchy',
  icon: 'ti-letter-c',
  r: 'cauchy',
  parameters: {
    location: { label: 'Location', value: '0' },
    scale: { label: 'Scale', value: '1', accepts: 'positive', farOutBelow: Infinity },
  },
  about: `
The Cauchy distribution looks like a normal one, but values very far away are so common that it has no mean and no
variance. The location is its middle; half of the values are less than the scale away from it.`,
};

export const cauchyDistributionPlot = densityPlot(cauchy);
export const cauchyProbabilities = probabilities(cauchy);
export const cauchyQuantiles = quantiles(cauchy, 'varvals');
export const sampleCauchyDistribution = samples(cauchy);
