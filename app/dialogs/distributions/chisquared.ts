import { densityPlot } from './densityPlot';
import type { Distribution } from './distribution';
import { samples } from './samples';
import { probabilities, quantiles } from './valueLists';

const chiSquared: Distribution = {
  name: 'Chi-squared',
  id: 'chisquared',
  icon: 'ti-letter-x',
  r: 'chisq',
  parameters: {
    degoffree: {
      label: 'Degrees of freedom',
      value: '0',
      argument: 'df',
      accepts: 'positive',
      endlessBelow: 2,
    },
  },
  about: `
The chi-squared distribution is what tests of counts and of variances compare their result with: the sum of the squares of
as many standard normal values as there are degrees of freedom. There must be more than 0.`,
};

export const chisquaredDistributionPlot = densityPlot(chiSquared);
export const chisquaredProbabilities = probabilities(chiSquared);
export const chisquaredQuantiles = quantiles(chiSquared);
export const sampleChisquaredDistribution = samples(chiSquared, 'ChiSquaredSamples');
