import { chartHelp } from './chartHelp';
import { polarChart } from './polarChart';

export const coxcomb = polarChart({
  id: 'Coxcomb',
  title: 'Coxcomb Plot',
  name: 'Coxcomb',
  icon: 'ti-chart-donut-4',
  xLabel: 'X axis variable(s), specify a factor variable(s)',
  around: 'x',

  help: chartHelp({
    r: 'help(coord_polar, package=ggplot2)',
    description: `
A bar chart bent into a circle: each level of the X variable has a slice of the same angle, whose length shows
the number of cases or, with a Y variable, the sum of its values. It suits levels that follow each other in a
circle, such as months. A fill variable divides the slices. Without an X variable there are rings, one for
each level of the fill variable. Each X variable gets a chart.`,
    usage: `
ggplot(mtcars, aes(x = factor(cyl), fill = factor(gear))) +
  geom_bar(width = 1) +
  coord_polar("x")`,
    takes: {
      'x, y, fill': 'the variables that give the slices, their lengths and their colors',
      position: '"fill" shows shares in place of sums',
      'alpha, width': 'the opacity, and how much of its angle a slice takes',
      'coord_polar()': 'bends the bars into a circle',
    },
  }),
});
