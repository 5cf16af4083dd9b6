import { anyVariable, defineDialog, dstVariable, rCall, srcVariableList, when } from '../base';
import { chart, charted, chartPanels, flipAxis, grouping, listed, opacity } from './chart';
import { chartHelp } from './chartHelp';

export const violinPlot = defineDialog({
  id: 'violinPlot',
  title: 'Violin Plot',
  name: 'Violin',
  icon: 'ti-guitar-pick',

  left: { content_var: srcVariableList() },
  right: {
    y: charted('Y axis, specify a numeric variable(s)'),
    x: dstVariable({ label: 'X axis, specify a factor variable', filter: anyVariable, required: true }),
    GroupBy: dstVariable({ label: 'Fill, specify a factor variable', filter: grouping }),
    alpha: opacity(),
    flipaxis: flipAxis(),
  },
  bottom: chartPanels(),

  code: ({ y, x, GroupBy, alpha, ...chosen }, context) =>
    y.map((variable) =>
      chart(chosen, context, {
        groups: { x, fill: GroupBy },
        shows: { y: variable },
        layers: [rCall('geom_violin', { trim: true, scale: '"area"', alpha })],
        title: listed(
          `Violin plot for variable ${variable}, grouped by ${x}`,
          when(GroupBy, `filled by ${GroupBy}`),
        ),
      }),
    ),

  help: chartHelp({
    r: 'help(geom_violin, package=ggplot2)',
    description: `
Compares how a variable is distributed in several groups. A violin is wide where a group has many values and
narrow where it has few; unlike a box plot, it shows when a group has two peaks. Each Y variable gets a
chart.`,
    usage: `
ggplot(mtcars, aes(x = factor(cyl), y = mpg, fill = factor(am))) +
  geom_violin(trim = TRUE, scale = "area")`,
    takes: {
      'x, y, fill': 'the variables that give the violins, their values and their colors',
      trim: 'whether a violin ends at its smallest and largest value',
      scale: '"area" gives all violins the same area',
      alpha: 'the opacity',
    },
  }),
});
