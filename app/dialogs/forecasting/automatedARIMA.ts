import { comboBox, defineDialog, rString, srcVariableList } from '../base';
import { aboutForecasts, fitSeries, plotOptions, plots, seriesToPredict } from './forecastModel';
import { aboutSeries } from './series';

export const automatedARIMA = defineDialog({
  id: 'automatedARIMA',
  title: 'Automated ARIMA',
  name: 'Automated ARIMA',
  icon: 'ti-wand',

  left: { content_var: srcVariableList({ action: 'move' }) },
  right: {
    ...seriesToPredict(),
    criteria: comboBox({
      label: 'Model criteria',
      options: ['bic', 'aic', 'aicc'],
      default: 'bic',
      required: true,
    }),
    ...plotOptions('character'),
  },
  bottom: { plots },

  code: ({ criteria, ...chosen }, { dataset }) =>
    fitSeries('KivoAutoArima', { ic: rString(criteria) }, chosen, dataset),

  help: {
    r: 'help(auto.arima, package=forecast)',
    body: `
**Description**

Forecasts a series from its own past. It tries many ARIMA models, which explain each value by earlier values and earlier errors, and
takes the one that fits best for its size.
${aboutSeries}
- **Model criteria**: what "best" means. \`bic\` prefers small models, \`aic\` larger ones; \`aicc\` is \`aic\` for short series

**The model**

\`ARIMA(p,d,q)(P,D,Q)[m]\` uses p earlier values and q earlier errors, after taking differences d times; the second bracket has the
same for seasons of m observations. Below stand the coefficients with their standard errors.
${aboutForecasts}

**Package**

forecast`,
  },
});
