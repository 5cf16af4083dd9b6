import { asking, type Distribution } from './distribution';
import { massPlot } from './massPlot';
import { pointProbabilities } from './pointProbabilities';
import { samples } from './samples';
import { quantiles, tailProbabilities } from './valueLists';

const binomial: Distribution = {
  name: 'Binomial',
  id: 'binomial',
  icon: 'ti-binary',
  r: 'binom',
  parameters: {
    size: { label: 'Binomial trials', accepts: 'count' },
    prob: {
      label: 'Probabilities of success',
      value: '0.5',
      short: 'Probability of success',
      accepts: 'probability',
    },
  },
  about: `
The binomial distribution describes how often something succeeds in a number of trials that do not influence each other,
such as heads in ten throws of a coin.`,
};

export const binomialDistributionPlot = massPlot(binomial, 'Number of Successes');
export const binomialProbabilities = pointProbabilities(binomial, ({ size }) => `0:${size}`);
export const binomialQuantiles = quantiles(binomial, 'varvals');
export const binomialTailProbabilities = tailProbabilities(binomial);
export const sampleBinomialDistribution = samples(
  asking(binomial, { size: { value: '0' }, prob: { label: 'Probability', value: '', placeholder: '0.1' } }),
);
