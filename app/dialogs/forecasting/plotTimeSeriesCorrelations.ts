import {
  checkbox,
  defineDialog,
  dstVariableList,
  labelVar,
  numeric,
  quoted,
  rCall,
  rString,
  srcVariableList,
  ticked,
  when,
} from '../base';
import { aboutSeries, seriesArguments, startAndFrequency, text } from './series';

export const plotTimeSeriesCorrelations = defineDialog({
  id: 'plotTimeSeriesCorrelations',
  title: 'Plot Time Series, with correlations',
  name: 'Plot Time Series, with correlations',
  icon: 'ti-chart-candle',

  left: { content_var: srcVariableList({ action: 'move' }) },
  right: {
    destination: dstVariableList({ label: 'Variables to plot', filter: numeric, required: true }),
    ...startAndFrequency,
    additional: labelVar({ label: 'Additional plots', h: 5 }),
    autocorrelations: checkbox({ label: 'Plot autocorrelations' }),
    autocovariance: checkbox({ label: 'Plot autocovariance' }),
    partialcorrelations: checkbox({ label: 'Plot partial correlations' }),
    mainTitle: text('Main title', 'Time Series'),
    yaxisLabel: text('Y axis label'),
  },

  code: (chosen, { dataset }) =>
    rCall('KivoPlotSeriesWithCorrelations', `c(${quoted(chosen.destination)})`, {
      ...seriesArguments(chosen),
      dataset: rString(dataset),
      ...ticked({
        autocorrelation: chosen.autocorrelations,
        autocovariance: chosen.autocovariance,
        partialautocorrelations: chosen.partialcorrelations,
      }),
      main: rString(chosen.mainTitle),
      ylab: when(chosen.yaxisLabel, rString(chosen.yaxisLabel)),
    }),

  help: {
    title: 'Plot Time Series (with correlations)',
    r: "help(acf, package='stats')",
    body: `
**Description**

Draws series over time, and on request how their values go together with earlier ones.
${aboutSeries}
- **Autocorrelations**: with the value one step before, two steps before, and so on. Slowly falling bars mean a trend, a high bar at
  12 a yearly season in monthly data
- **Autocovariance**: the same in units of the series
- **Partial correlations**: what each step adds to the nearer ones

Bars between the dashed lines may well be chance.

**Package**

stats`,
  },
});
