import {
  anyVariable,
  checkNumbers,
  defineDialog,
  dstVariable,
  input,
  isScale,
  layered,
  r,
  rCall,
  rString,
  srcVariableList,
  when,
} from '../base';
import { inOrder } from '../base/naturalOrder';

const axis = (label: string) => dstVariable({ label, filter: anyVariable, required: true });

const scaleFactor = (label: string) => input({ label, type: 'numeric', value: '1', allow_spaces: true });

const line = (y: string, color: string) =>
  rCall('geom_line', rCall('aes', { y }), { color: rString(color), linewidth: 1 });

const axisTitle = (color: string) => `element_text(color = ${rString(color)})`;

export const twoAxisLineChart = defineDialog({
  id: 'threeAxisLineChartModal',
  title: 'Line Chart with two Y axis',
  name: 'Two Y axis',
  icon: 'ti-chart-arrows-vertical',

  left: { content_var: srcVariableList() },
  right: {
    x: axis('X axis'),
    y: axis('Y1 axis, specify a numeric variable'),
    y2: axis('Y2 axis, specify a numeric variable'),
    y1_sf: scaleFactor('Y1 scale factor'),
    y2_sf: scaleFactor('Y2 scale factor'),
  },

  code({ x, y, y2, y1_sf, y2_sf }, { dataset, columns }) {
    checkNumbers('Line Chart with two Y axis', [y, y2], columns);
    const [factor, factor2] = [y1_sf, y2_sf].map((text) => Number(text.trim() || 1));
    const divided = (variable: string, by = 1) => (by === 1 ? variable : `${variable} / ${by}`);
    const hasNames = !isScale(x, columns);
    return r`
      require(ggplot2)

      # Dividing a line brings it to the height of the other; its axis undoes that.
      ${layered(
        // Each name on the axis would be a group of its own, and a point makes no line.
        `ggplot(${inOrder(dataset, [x], columns)}, ${rCall('aes', { x, group: when(hasNames, '1') })})`,
        line(divided(y, factor), 'forestgreen'),
        line(divided(y2, factor2), 'red'),
        rCall('scale_y_continuous', {
          name: rString(y),
          labels: when(factor !== 1, `function(value) value * ${factor}`),
          'sec.axis': `sec_axis(~ . * ${factor2}, name = ${rString(y2)})`,
        }),
        rCall('theme', {
          'axis.title.y.left': axisTitle('forestgreen'),
          'axis.title.y.right': axisTitle('red'),
        }),
      )}
    `;
  },

  help: {
    r: 'help(sec_axis, package=ggplot2)',
    body: `
**Description**

Draws two variables as lines over the same X variable: the first one in green, with its axis on the left, the
second one in red, with its axis on the right. Use it for variables with different units that move together,
such as sales and temperature.

When one line lies flat at the bottom, enter a scale factor for the other: with 10, a line is drawn at a tenth
of its height, and its axis still shows the true values. Where the lines cross means nothing, as it depends on
the factors.

**Usage**

    ggplot(economics, aes(x = date)) +
      geom_line(aes(y = psavert), color = "forestgreen") +
      geom_line(aes(y = unemploy / 1000), color = "red") +
      scale_y_continuous(name = "psavert", sec.axis = sec_axis(~ . * 1000, name = "unemploy"))

**Arguments**

- \`x, y\`: the variables
- \`sec.axis\`: the second axis, as a formula of the first

**Package**

ggplot2

**Help**

For more, run \`help(sec_axis, package=ggplot2)\`.`,
  },
});
