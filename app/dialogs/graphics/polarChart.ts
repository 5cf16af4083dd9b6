/** Bars that are bent into a circle: pie charts and coxcomb plots. */
import {
  advancedSlider,
  anyVariable,
  checkbox,
  checkNumbers,
  defineDialog,
  dstVariable,
  dstVariableList,
  levelsOf,
  srcVariableList,
  when,
} from '../base';
import type { Definition, Help } from '../base/define';
import { bars } from './bars';
import { chart, chartPanels, flipAxis, grouping, inLines, opacity, told } from './chart';

const wrappedNames = 'scale_x_discrete(labels = scales::label_wrap(12))';

interface PolarChart extends Pick<Definition, 'id' | 'title' | 'name' | 'icon'> {
  /** Labels the place of the X variables. */
  xLabel: string;
  /** The axis that runs around the circle. */
  around: 'x' | 'y';
  help: Help;
}

/** Long names go on in further lines. Around the circle they would lie on the slices. */
const namesAround = {
  x: `${wrappedNames} +\nscale_y_continuous(expand = expansion(c(0, 0.4)))`,
  y: wrappedNames,
};

export const polarChart = ({ xLabel, around, ...about }: PolarChart) =>
  defineDialog({
    ...about,

    left: { content_var: srcVariableList() },
    right: {
      color: dstVariable({ label: 'Fill, specify a factor variable', filter: grouping }),
      y: dstVariable({ label: 'Y variable, specify a numeric variable', filter: anyVariable }),
      x: dstVariableList({ label: xLabel, filter: anyVariable }),
      alpha: opacity(),
      width: advancedSlider({ label: 'Width', min: 0, max: 1, step: 0.1, value: 1 }),
      referenceline: checkbox({ label: 'Fill proportions' }),
      flipaxis: flipAxis(),
    },
    bottom: chartPanels(),

    code({ x, y, color, alpha, width, referenceline, flipaxis, ...chosen }, context) {
      checkNumbers(about.title, [y], context.columns);
      // Flipped, the other axis runs around; coord_flip() would make plain bars of the chart.
      const theta = flipaxis ? ({ x: 'y', y: 'x' } as const)[around] : around;
      return (x.length ? x : ['']).map((variable) => {
        const variables = told({ 'X aesthetic': variable, 'Y aesthetic': y, fill: color });
        // So many names have room in a legend only.
        const isCrowded = theta === 'x' && levelsOf(variable, context.columns).length > 16;
        const fill = color || when(isCrowded, variable);
        const isTold = isCrowded && fill === variable;
        return chart(chosen, context, {
          groups: { x: variable, fill },
          shows: { y },
          layers: [
            bars(y, 'sum', { position: when(referenceline, '"fill"'), alpha, width }),
            `coord_polar("${theta}", clip = "off")`,
            // Not even a tick where there are no names.
            when(!variable || isTold, 'scale_x_discrete(breaks = NULL)'),
          ],
          longNames: isTold ? '' : namesAround[theta],
          // The circle leaves less room than other charts.
          title: inLines(about.title + when(variables, ` with ${variables}`), 55),
          labels: { y: y || 'Count' },
        });
      });
    },
  });
