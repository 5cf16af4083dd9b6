import { CannotRun, defineDialog, dstVariable, numeric, rString, srcVariableList } from '../base';
import {
  confidenceLevel,
  deviationMethod,
  drawCharts,
  furtherLines,
  nsigmas,
  phasesAndTests,
  printing,
} from './controlChart';
import { aboutControlCharts } from './controlChartHelp';

export const shewhartCharts3 = defineDialog({
  id: 'shewhartCharts3',
  title: 'Shewhart charts (xbar.one)',
  name: 'Shewhart charts (xbar.one)',
  icon: 'ti-chart-dots',

  left: { content_var: srcVariableList({ action: 'move' }) },
  right: {
    variableSelcted2: dstVariable({ label: 'Variable (observed data) to chart', filter: numeric }),
    nsigmas,
    confidence_level: confidenceLevel,
    xbarOneStddev: deviationMethod('Xbar', ['MR', 'SD']),
    ...furtherLines,
    ...printing,
  },
  bottom: phasesAndTests,
  checkFirst: ['phaseNames', 'nsigmas', 'confidence_level', 'digits', 'lower', 'upper'],

  code({ variableSelcted2: variable, xbarOneStddev, ...chosen }, { dataset }) {
    if (!variable) throw new CannotRun('Nothing to chart', 'Choose a variable to chart.');
    const source = { name: variable, samples: `${dataset}$${variable}` };
    return drawCharts(source, { 'xbar.one': { 'std.dev': rString(xbarOneStddev) } }, chosen);
  },

  help: {
    r: 'help(plot.qcc.spc.phases, package = Kivora)',
    body: `
**Description**

Shows whether a process is under control when there is one value at a time, not a sample: a batch a day, or a slow measurement.

**Standard deviation**

- \`MR\`, the moving range, comes from how much each value differs from the one before. It is the usual choice, as a drift of the
  mean hardly sways it
- \`SD\` is the standard deviation of all values
${aboutControlCharts}`,
  },
});
