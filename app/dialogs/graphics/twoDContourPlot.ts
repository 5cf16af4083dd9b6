import {
  checkNumbers,
  defineDialog,
  dstVariable,
  isScale,
  layered,
  numeric,
  r,
  rCall,
  srcVariableList,
  when,
  withoutDates,
} from '../base';

const axis = (label: string, filter: string) => dstVariable({ label, filter, required: true });

export const twoDContourPlot = defineDialog({
  id: 'twoDContourplot',
  title: '2D Contour Plot',
  name: '2D Contour Plot',
  icon: 'ti-mountain',

  left: { content_var: srcVariableList({ action: 'move' }) },
  right: {
    tvarbox1: axis('X', numeric),
    tvarbox2: axis('Y', withoutDates),
    tvarbox3: axis('Z', withoutDates),
  },

  code({ tvarbox1: x, tvarbox2: y, tvarbox3: z }, { dataset, columns }) {
    checkNumbers('2D Contour Plot', [z], columns);
    // Each name on the axis would be a group of its own, and a row makes no surface.
    const group = when(!isScale(y, columns), '1');
    return r`
      require(ggplot2)

      # There may be one band more than asked for, and the palette has 11 colors.
      ${layered(
        `ggplot(${dataset}, ${rCall('aes', { x, y, z, group })})`,
        'geom_contour_filled(bins = 10)',
        'scale_fill_brewer(palette = "Spectral")',
        'geom_point(size = 0.5)',
      )}
    `;
  },

  help: {
    r: 'help(geom_contour_filled, package=ggplot2)',
    body: `
**Description**

Shows how high a variable Z is over the plane of X and Y, as a map shows mountains: places of about the same
height have the same color. The points are the cases.

The cases must form a grid, with one value of Z for every pair of an X and a Y value, as measurements at set
points or the runs of a designed experiment do.

**Usage**

    ggplot(faithfuld, aes(x = waiting, y = eruptions, z = density)) +
      geom_contour_filled(bins = 10) +
      scale_fill_brewer(palette = "Spectral")

**Arguments**

- \`x, y, z\`: the variables
- \`bins\`: how many colors there are

**Package**

ggplot2

**Help**

For more, run \`help(geom_contour_filled, package=ggplot2)\`.`,
  },
});
