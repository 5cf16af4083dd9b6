import {
  defineDialog,
  dstVariable,
  layered,
  numeric,
  r,
  rCall,
  rString,
  srcVariableList,
  when,
  withoutDates,
} from '../base';

export const mainEffectsIntractionPlots = defineDialog({
  id: 'mainEffectsIntractionPlots',
  title: 'Main Effects and Interaction Plots (General) - plots means only',
  name: 'Main Effects and Interaction Plots (General)',
  icon: 'ti-chart-line',

  left: { content_var: srcVariableList({ action: 'move' }) },
  right: {
    tvarbox3: dstVariable({ label: 'Response variable(select one)', filter: numeric, required: true }),
    tvarbox1: dstVariable({
      label: 'Factor 1 - factor defining horizontal axis of the plot.',
      filter: withoutDates,
      required: true,
    }),
    tvarbox2: dstVariable({
      label: 'Factor 2 - if present, factor defining profiles of means',
      filter: withoutDates,
    }),
  },
  checkFirst: ['tvarbox1', 'tvarbox2'],

  code({ tvarbox1: x, tvarbox2: lines, tvarbox3: y }, { dataset, plotTheme }) {
    const group = when(lines, `factor(${lines})`);
    const mean = { stat: '"summary"', fun: 'base::mean' };
    return r`
      ${dataset} %>%
        tidyr::drop_na(${[x, lines, y].filter(Boolean)}) %>%
        ${layered(
          rCall('ggplot', rCall('aes', { x: `factor(${x})`, y, color: group, group: group || 1 })),
          rCall('geom_line', mean),
          rCall('geom_point', mean, { size: 2.5 }),
          rCall('labs', {
            x: rString(x),
            y: rString(`Mean of ${y}`),
            color: when(lines, rString(lines)),
            title: rString(`Plot of Means from ${dataset}`),
          }),
          plotTheme,
        )}
    `;
  },

  help: {
    r: 'help(stat_summary, package = ggplot2)',
    body: `
**Description**

Draws the mean of a response for each level of a factor: its main effect. With a second factor, each of its levels gets a
line. Lines that are not parallel show an interaction: the effect of one factor depends on the other.

It works on any dataset, not only on designs.

**Package**

ggplot2`,
  },
});
