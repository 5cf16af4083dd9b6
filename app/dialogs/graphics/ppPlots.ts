import { probabilityPlot } from './probabilityPlot';

export const ppPlots = probabilityPlot({
  id: 'ppPlots',
  kind: 'P-P',
  icon: 'ti-chart-ppf',
  labels: { x: 'Probability Points', y: 'Cumulative Probability' },
  description: `
Tells whether a variable follows a distribution, such as the normal one, by comparing cumulative
probabilities. It shows departures in the middle of the distribution best.`,
});
