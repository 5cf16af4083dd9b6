import { densityPlot } from './densityPlot';
import type { Distribution } from './distribution';
import { samples } from './samples';
import { probabilities, quantiles } from './valueLists';

const uniform: Distribution = {
  name: 'Uniform',
  id: 'uniform',
  icon: 'ti-rectangle',
  r: 'unif',
  parameters: {
    min: { label: 'Minimum', value: '0' },
    max: { label: 'Maximum', value: '1' },
  },
  conflict: ({ min, max }) => Number(min) >= Number(max) && '"Minimum" must be less than "Maximum".',
  about: `
With the uniform distribution, all values between the minimum and the maximum are equally likely.`,
};

export const uniformDistributionPlot = densityPlot(uniform);
export const uniformProbabilities = probabilities(uniform);
export const uniformQuantiles = quantiles(uniform);
export const sampleUniformDistribution = samples(uniform);
