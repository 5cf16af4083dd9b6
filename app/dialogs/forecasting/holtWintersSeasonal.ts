import { defineDialog, labelVar, radioButton, rString, srcVariableList } from '../base';
import { aboutForecasts, fitSeries, plotOptions, plots, seriesToPredict } from './forecastModel';
import { aboutSeries } from './series';

export const holtWintersSeasonal = defineDialog({
  id: 'holtWintersSeasonal',
  title: 'Holt Winters, seasonal',
  name: 'Holt Winters, seasonal',
  icon: 'ti-calendar-stats',

  left: { content_var: srcVariableList({ action: 'move' }) },
  right: {
    ...seriesToPredict(),
    seasonHeading: labelVar({ label: 'Seasonal coefficients', h: 5 }),
    additive: radioButton({ no: 'groupbox1', label: 'Additive', value: 'add', state: 'checked' }),
    multiplicative: radioButton({ no: 'groupbox1', label: 'Multiplicative', value: 'mult' }),
    ...plotOptions(),
  },
  bottom: { plots },

  code: ({ groupbox1, ...chosen }, { dataset }) =>
    fitSeries('KivoHoltWintersSeasonal', { seasonal: rString(groupbox1) }, chosen, dataset),

  help: {
    r: 'help(HoltWinters , package=stats)',
    body: `
**Description**

Forecasts a series with a trend and seasons, such as monthly sales. It follows the level, the slope and the seasons of the series;
*alpha*, *beta* and *gamma* say how fast, from 0 to 1. The coefficients are the last level *a*, the last slope *b*, and one for each
season.
${aboutSeries}
- **Additive**: seasons add the same amount whatever the level. **Multiplicative**: they grow with it

The series must cover at least two full seasons.
${aboutForecasts}

**Package**

stats, forecast`,
  },
});
