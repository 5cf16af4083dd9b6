import { densityPlot } from './densityPlot';
import { asking, type Distribution } from './distribution';
import { samples } from './samples';
import { probabilities, quantiles } from './valueLists';

const f: Distribution = {
  name: 'F',
  id: 'f',
  icon: 'ti-letter-f',
  r: 'f',
  parameters: {
    dfnumerator: {
      label: 'Numerator degrees of freedom',
      placeholder: '0',
      argument: 'df1',
      short: 'Numerator df1',
      accepts: 'positive',
      endlessBelow: 2,
    },
    dfdenominator: {
      label: 'Denominator degrees of freedom',
      placeholder: '0',
      argument: 'df2',
      short: 'Denominator df2',
      accepts: 'positive',
      farOutBelow: 5,
    },
  },
  about: `
The F distribution is what an analysis of variance compares its result with: the ratio of two variances, each with its own
degrees of freedom.`,
};

export const fDistributionPlot = densityPlot(f);
export const fProbabilities = probabilities(f);
export const fQuantiles = quantiles(f, 'varvals');
export const sampleFDistribution = samples(
  asking(f, { dfnumerator: { value: '0' }, dfdenominator: { value: '0' } }),
);
