import {
  checkbox,
  defineDialog,
  dstVariableList,
  labelVar,
  numeric,
  quoted,
  radioButton,
  rCall,
  rString,
  srcVariableList,
  ticked,
  when,
} from '../base';
import { aboutSeries, seriesArguments, startAndFrequency, text } from './series';

export const plotTimeSeriesSeparateCombined = defineDialog({
  id: 'plotTimeSeriesSeparateCombined',
  title: 'Plot Time Series',
  name: 'Plot Time Series, separate or combined',
  icon: 'ti-chart-line',

  left: { content_var: srcVariableList({ action: 'move' }) },
  right: {
    destination: dstVariableList({ label: 'Variables to plot', filter: numeric, required: true }),
    ...startAndFrequency,
    plotHeading: labelVar({ label: 'Plot Options', h: 5 }),
    separately: radioButton({
      no: 'groupbox1',
      label: 'Plot each series separately',
      value: 'multiple',
      state: 'checked',
    }),
    combine: radioButton({ no: 'groupbox1', label: 'Combine series', value: 'single' }),
    transformHeading: labelVar({ label: 'Transform variables', h: 5 }),
    chkboxForTransform: checkbox({ label: 'Natural log' }),
    yaxisLabel: text('Y axis label'),
    mainTitle: text('Main title', 'Time Series'),
  },

  code: (chosen, { dataset }) =>
    rCall('KivoPlotTimeSeries', `c(${quoted(chosen.destination)})`, {
      ...seriesArguments(chosen),
      dataset: rString(dataset),
      'plot.type': rString(chosen.groupbox1),
      ...ticked({ naturalLogYaxis: chosen.chkboxForTransform }),
      main: rString(chosen.mainTitle),
      ylab: when(chosen.yaxisLabel, rString(chosen.yaxisLabel)),
    }),

  help: {
    r: "help(plot.ts, package ='stats')",
    body: `
**Description**

Draws one or more series over time, each in a panel of its own or all in one.
${aboutSeries}
- **Natural log**: equal steps of the axis are equal ratios, so that steady growth is a straight line. All values must be above zero

**Package**

stats`,
  },
});
