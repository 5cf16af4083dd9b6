import { defineDialog, dstVariable, numeric, r, rString, srcVariableList, when, withoutDates } from '../base';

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

  code: ({ tvarbox1, tvarbox2, tvarbox3 }, { dataset }) => r`
    require(RcmdrMisc)
    with(${dataset}, plotMeans(
      response = ${tvarbox3},
      factor1 = factor(${tvarbox1}),
      ${when(tvarbox2, `factor2 = factor(${tvarbox2}),`)}
      error.bars = "none",
      xlab = ${rString(tvarbox1)},
      ylab = ${rString(`Mean of ${tvarbox3}`)},
      ${when(tvarbox2, `legend.lab = ${rString(tvarbox2)},`)}
      main = ${rString(`Plot of Means from ${dataset}`)}))
  `,

  help: {
    r: 'help(plotMeans, package = RcmdrMisc)',
    body: `
**Description**

Draws the mean of a response for each level of a factor: its main effect. With a second factor, each of its levels gets a
line. Lines that are not parallel show an interaction: the effect of one factor depends on the other.

It works on any dataset, not only on designs.

**Package**

RcmdrMisc`,
  },
});
