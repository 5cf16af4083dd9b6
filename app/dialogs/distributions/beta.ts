import { densityPlot } from './densityPlot';
import { asking, type Distribution } from './distribution';
import { samples } from './samples';
import { probabilities, quantiles } from './valueLists';

const beta: Distribution = {
  name: 'Beta',
  id: 'beta',
  icon: 'ti-beta',
  r: 'beta',
  parameters: {
    shape1: { label: 'Shape 1', placeholder: '0', accepts: 'positive', endlessBelow: 1 },
    shape2: { label: 'Shape 2', placeholder: '0', accepts: 'positive', endlessBelow: 1 },
  },
  about: `
The beta distribution lies between 0 and 1, so it suits shares and probabilities that are not known for sure. Its mean is
the first shape divided by the sum of both. The larger the shapes, the closer together the values; with both at 1, all are
equally likely.`,
};

export const betaDistributionPlot = densityPlot(beta);
export const betaProbabilities = probabilities(beta);
export const betaQuantiles = quantiles(beta, 'varvals');
export const sampleBetaDistribution = samples(
  asking(beta, { shape1: { value: '0' }, shape2: { value: '0' } }),
);
