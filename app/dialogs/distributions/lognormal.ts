import { densityPlot } from './densityPlot';
import type { Distribution } from './distribution';
import { samples } from './samples';
import { probabilities, quantiles } from './valueLists';

const lognormal: Distribution = {
  name: 'Lognormal',
  id: 'lognormal',
  icon: 'ti-chart-ppf',
  r: 'lnorm',
  parameters: {
    meanlog: { label: 'Mean (log scale)', value: '0' },
    sdlog: { label: 'Standard deviation (log scale)', value: '1', accepts: 'positive' },
  },
  about: `
The lognormal distribution suits what grows by percentages, such as incomes or the size of towns: never below zero, with a
long tail to the right. Its parameters are the mean and the standard deviation of the logarithms, which are normally
distributed.`,
};

export const lognormalDistributionPlot = densityPlot(lognormal);
export const lognormalProbabilities = probabilities(lognormal);
export const lognormalQuantiles = quantiles(lognormal);
export const sampleLognormalDistribution = samples(lognormal);
