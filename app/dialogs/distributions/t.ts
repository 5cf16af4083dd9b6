import { densityPlot } from './densityPlot';
import type { Distribution } from './distribution';
import { samples } from './samples';
import { probabilities, quantiles } from './valueLists';

const studentT: Distribution = {
  name: 't',
  id: 't',
  icon: 'ti-letter-t',
  r: 't',
  parameters: {
    degoffree: {
      label: 'Degrees of freedom',
      value: '0',
      argument: 'df',
      accepts: 'positive',
      farOutBelow: 3,
    },
  },
  about: `
The t distribution is what a t-test compares its result with. It looks like the normal distribution with more values far
from the middle; the more degrees of freedom, the closer the two are. There must be more than 0.`,
};

export const tDistributionPlot = densityPlot(studentT);
export const tProbabilities = probabilities(studentT);
export const tQuantiles = quantiles(studentT);
export const sampletDistribution = { ...samples(studentT), id: 'sampletDistribution' };
