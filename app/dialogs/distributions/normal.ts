import { densityPlot } from './densityPlot';
import type { Distribution } from './distribution';
import { samples } from './samples';
import { probabilities, quantiles } from './valueLists';

const normal: Distribution = {
  name: 'Normal',
  id: 'normal',
  icon: 'ti-chart-histogram',
  r: 'norm',
  parameters: {
    mean: { label: 'Mean', value: '0' },
    sd: { label: 'Standard deviation', value: '1', accepts: 'positive' },
  },
  about: `
The normal distribution describes what many small influences add up to, such as heights or errors of measurement: most
values lie near the mean, as many above it as below. Two thirds are less than a standard deviation away, 95% less than two.`,
};

export const normalDistributionPlot = densityPlot(normal);
export const normalProbabilities = probabilities(normal);
export const normalQuantiles = quantiles(normal);
export const sampleNormalDistribution = samples(normal);
