/** Bars that are bent into a circle: pie charts and coxcomb plots. */
import {
  advancedSlider,
  anyVariable,
  checkbox,
  checkNumbers,
  defineDialog,
  dstVariable,
  dstVariableList,
  srcVariableList,
  when,
} from '../base';
import type { Definition, Help } from '../base/define';
import { bars } from './bars';
import { chart, chartPanels, flipAxis, grouping, inLines, opacity, told } from './chart';

interface PolarChart extends Pick<Definition, 'id' | 'title' | 'name' | 'icon'> {
  /** Labels the place of the X variables. */
  xLabel: string;
  /** The axis that runs around the circle. */
  around: 'x' | 'y';
  help: Help;
}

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
      const theta = flipaxis ? { x: 'y', y: 'x' }[around] : around;
      return (x.length ? x : ['']).map((variable) => {
        const variables = told({ 'X aesthetic': variable, 'Y aesthetic': y, fill: color });
        return chart(chosen, context, {
          groups: { x: variable, fill: color },
          shows: { y },
          layers: [
            bars(y, 'sum', { position: when(referenceline, '"fill"'), alpha, width }),
            `coord_polar("${theta}", clip = "off")`,
            // Not even a tick where there are no names.
            when(!variable, 'scale_x_discrete(breaks = NULL)'),
          ],
          // The circle leaves less room than other charts.
          title: inLines(about.title + when(variables, ` with ${variables}`), 55),
          labels: { y: y || 'Count' },
        });
      });
    },
  });
