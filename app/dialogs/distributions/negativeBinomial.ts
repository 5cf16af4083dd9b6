import { asking, type Distribution } from './distribution';
import { massPlot } from './massPlot';
import { pointProbabilities } from './pointProbabilities';
import { samples } from './samples';
import { quantiles, tailProbabilities } from './valueLists';

const negativeBinomial: Distribution = {
  name: 'Negative Binomial',
  id: 'negativeBinomial',
  icon: 'ti-binary-off',
  r: 'nbinom',
  parameters: {
    size: { label: 'Target number of successes', value: '1', accepts: 'positive' },
    prob: {
      label: 'Probabilities of success',
      value: '0.5',
      short: 'Probability of success',
      accepts: 'probability',
    },
  },
  about: `
The negative binomial distribution describes how often something fails before it has succeeded a given number of times. It
also suits counts that vary more than a Poisson distribution allows.`,
};

export const negativeBinomialDistributionPlot = massPlot(
  negativeBinomial,
  'Number of Failures Until Target Successes',
);
export const negativeBinomialProbabilities = pointProbabilities(negativeBinomial, () => '0:10');
export const negativeBinomialQuantiles = quantiles(negativeBinomial, 'varvals');
export const negativeBinomialTailProbabilities = tailProbabilities(negativeBinomial, '3, 0.5');
export const sampleNegativeBinomialDistribution = samples(
  asking(negativeBinomial, { prob: { label: 'Probability' } }),
  'NegativeBinomialSamples',
);
