import { densityPlot } from './densityPlot';
import { asking, type Distribution } from './distribution';
import { samples } from './samples';
import { probabilities, quantiles } from './valueLists';

const gamma: Distribution = {
  name: 'Gamma',
  id: 'gamma',
  icon: 'ti-letter-g',
  r: 'gamma',
  parameters: {
    shape: { label: 'Shape', value: '0', accepts: 'positive', endlessBelow: 1 },
    scale: { label: 'Scale (inverse rate)', value: '1', accepts: 'positive' },
  },
  about: `
The gamma distribution describes how long one waits until something has happened several times, and suits amounts such as
rainfall or claims. Its mean is the shape times the scale. The scale is how long one waits each time: 1 divided by the rate.`,
};

export const gammaDistributionPlot = densityPlot(gamma);
export const gammaProbabilities = probabilities(gamma);
export const gammaQuantiles = quantiles(gamma);
export const sampleGammaDistribution = samples(asking(gamma, { shape: { value: '' } }));
