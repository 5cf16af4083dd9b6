import { chartHelp } from './chartHelp';
import { polarChart } from './polarChart';

export const pieChart = polarChart({
  id: 'pieChart',
  title: 'Pie Chart',
  name: 'Pie Chart',
  icon: 'ti-chart-pie',
  xLabel: 'X axis, specify factor variable(s)',
  around: 'y',

  help: chartHelp({
    r: 'help(coord_polar, package=ggplot2)',
    description: `
Shows the shares of a whole as slices, one for each level of the fill variable. A slice stands for the number
of cases or, with a Y variable, for the sum of its values. An X variable gives each of its levels a ring; tick
Fill proportions to make all rings go full circle. Each X variable gets a chart.

Small differences between slices are hard to see; a bar chart shows them better.`,
    usage: `
ggplot(mtcars, aes(x = "", fill = factor(cyl))) +
  geom_bar(width = 1) +
  coord_polar("y")`,
    takes: {
      'x, y, fill': 'the variables that give the rings, the sizes and the colors of the slices',
      position: '"fill" shows shares in place of sums',
      'alpha, width': 'the opacity, and how much of the space a ring takes',
      'coord_polar()': 'bends the bars into a circle',
    },
  }),
});
