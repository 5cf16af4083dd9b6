import { defineDialog, srcVariableList } from '../base';
import { aboutForecasts, fitSeries, plotOptions, plots, seriesToPredict } from './forecastModel';
import { aboutSeries } from './series';

export const holtWintersNonSeasonal = defineDialog({
  id: 'holtWintersNonSeasonal',
  title: 'Holt Winters, non seasonal',
  name: 'Holt Winters, non-seasonal',
  icon: 'ti-trending-up',

  left: { content_var: srcVariableList({ action: 'move' }) },
  right: { ...seriesToPredict(), ...plotOptions() },
  bottom: { plots },

  code: (chosen, { dataset }) =>
    fitSeries('KivoHoltWintersSeasonal', { seasonal: '"Non Seasonal"' }, chosen, dataset),

  help: {
    r: 'help(HoltWinters , package=stats)',
    body: `
**Description**

Forecasts a series that has a trend and no seasons. It follows the level and the slope of the series; *alpha* and *beta* say how fast,
from 0 to 1. The coefficients *a* and *b* are the last level and slope.
${aboutSeries}
${aboutForecasts}

**Package**

stats, forecast`,
  },
});
