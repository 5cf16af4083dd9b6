import { probabilityPlot } from './probabilityPlot';

export const qqPlots = probabilityPlot({
  id: 'qqPlots',
  kind: 'Q-Q',
  icon: 'ti-chart-dots',
  labels: { x: 'Theoretical Quantiles', y: 'Sample Quantiles' },
  description: `
Tells whether a variable follows a distribution, such as the normal one, by comparing its values with those
that the distribution would give. It shows departures at both ends best: heavy tails, a skew, and outliers.`,
});
