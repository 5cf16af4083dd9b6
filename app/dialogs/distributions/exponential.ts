import { densityPlot } from './densityPlot';
import type { Distribution } from './distribution';
import { samples } from './samples';
import { probabilities, quantiles } from './valueLists';

const exponential: Distribution = {
  name: 'Exponential',
  id: 'exponential',
  icon: 'ti-letter-e',
  r: 'exp',
  parameters: {
    rate: { label: 'Rate', value: '1', accepts: 'positive' },
  },
  about: `
The exponential distribution describes how long one waits for what may happen at any moment alike, such as the next call.
The rate is how often it happens in a unit of time; the mean is 1 divided by the rate.`,
};

export const exponentialDistributionPlot = densityPlot(exponential);
export const exponentialProbabilities = probabilities(exponential);
export const exponentialQuantiles = quantiles(exponential);
export const sampleExponentialDistribution = samples(exponential);
