import { defineDialog, srcVariableList } from '../base';
import { aboutForecasts, fitSeries, plotOptions, plots, seriesToPredict } from './forecastModel';
import { aboutSeries } from './series';

export const exponentialSmoothing = defineDialog({
  id: 'exponentialSmoothing',
  title: 'Exponential Smoothing',
  name: 'Exponential Smoothing',
  icon: 'ti-wave-sine',

  left: { content_var: srcVariableList({ action: 'move' }) },
  right: { ...seriesToPredict('Variables to predict'), ...plotOptions() },
  bottom: { plots },

  code: (chosen, { dataset }) =>
    fitSeries('KivoHoltWintersSeasonal', { exponential: 'TRUE', seasonal: '"None"' }, chosen, dataset),

  help: {
    r: 'help(HoltWinters , package=stats)',
    body: `
**Description**

Forecasts a series that has neither a trend nor seasons. The forecast is an average of all values, in which the latest count most.
*alpha* says how much: near 1, little but the last value counts.
${aboutSeries}
${aboutForecasts}

**Package**

stats`,
  },
});
