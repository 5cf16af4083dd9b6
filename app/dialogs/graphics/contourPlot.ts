import { defineDialog, dstVariable, rCall, rString, srcVariableList, when } from '../base';
import { chart, charted, chartPanels, facetVariables, flipAxis, plainColor } from './chart';
import { chartHelp } from './chartHelp';

export const contourPlot = defineDialog({
  id: 'Contour',
  title: 'Contour Plot',
  name: 'Contour Plot',
  icon: 'ti-chart-circles',

  left: { content_var: srcVariableList() },
  right: {
    y: charted('Y variable(s), specify a numeric variable(s)'),
    x: dstVariable({
      label: 'X variable, specify a numeric variable',
      filter: 'Numeric|Date|Scale',
      required: true,
    }),
    flipaxis: flipAxis(),
  },
  bottom: chartPanels({
    color: plainColor('Select a color (click outside color control to select)'),
  }),

  code: ({ y, x, color, ...chosen }, context) =>
    y.map((variable) =>
      chart(chosen, context, {
        shows: { x, y: variable },
        layers: [
          rCall('geom_density_2d', {
            color: rString(color),
            // With common heights, a few close cases in one panel would cost all others their lines.
            contour_var: when(facetVariables(chosen).length, '"ndensity"'),
          }),
        ],
        title: `Contour plot for X axis variable: ${x}, Y axis variable: ${variable}`,
      }),
    ),

  help: chartHelp({
    r: 'help(geom_density_2d, package=ggplot2)',
    description: `
Shows where the cases lie close together in the plane of two numeric variables. The lines join places of equal
density, as the height lines of a map do: the innermost ones surround the summits. Use it in place of a
scatter plot when there are so many points that they cover each other. Each Y variable gets a chart.`,
    usage: `
ggplot(faithful, aes(x = eruptions, y = waiting)) +
  geom_density_2d(color = "#727272")`,
    takes: { 'x, y': 'the two variables', color: 'the color of the lines' },
  }),
});
