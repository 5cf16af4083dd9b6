import { densityPlot } from './densityPlot';
import { asking, type Distribution } from './distribution';
import { samples } from './samples';
import { probabilities, quantiles } from './valueLists';

const weibull: Distribution = {
  name: 'Weibull',
  id: 'weibull',
  icon: 'ti-hourglass',
  r: 'weibull',
  parameters: {
    shape: { label: 'Shape', value: '0', accepts: 'positive', endlessBelow: 1 },
    scale: { label: 'Scale', value: '1', accepts: 'positive' },
  },
  about: `
The Weibull distribution describes how long things last. With a shape below 1, most fail early; with 1, they fail at any
age alike; above 1, they wear out. By the age that the scale gives, 63% have failed.`,
};

export const weibullDistributionPlot = densityPlot(weibull);
export const weibullProbabilities = probabilities(weibull);
export const weibullQuantiles = quantiles(weibull);
export const sampleWeibullDistribution = samples(asking(weibull, { shape: { value: '' } }));
