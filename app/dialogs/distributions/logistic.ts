import { densityPlot } from './densityPlot';
import type { Distribution } from './distribution';
import { samples } from './samples';
import { probabilities, quantiles } from './valueLists';

const logistic: Distribution = {
  name: 'Logistic',
  id: 'logistic',
  icon: 'ti-stroke-curved',
  r: 'logis',
  parameters: {
    location: { label: 'Location', value: '0' },
    scale: { label: 'Scale', value: '1', accepts: 'positive' },
  },
  about: `
The logistic distribution looks like a normal one with more values far from the middle, and stands behind logistic
regression. The location is its mean; the standard deviation is 1.8 times the scale.`,
};

export const logisticDistributionPlot = densityPlot(logistic);
export const logisticProbabilities = probabilities(logistic);
export const glogisticQuantiles = { ...quantiles(logistic), id: 'glogisticQuantiles' };
export const sampleLogisticDistribution = samples(logistic);
