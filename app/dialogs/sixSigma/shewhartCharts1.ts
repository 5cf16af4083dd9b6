import { checkbox, defineDialog, rString, srcVariableList } from '../base';
import { chartSamples, groupedVariables, rowNumbers, shownSamples, variableToGroup } from './chartData';
import {
  confidenceLevel,
  deviationMethod,
  drawCharts,
  furtherLines,
  nsigmas,
  ocCurves,
  phasesAndTests,
  printing,
} from './controlChart';
import { aboutControlCharts } from './controlChartHelp';

export const shewhartCharts1 = defineDialog({
  id: 'shewhartCharts1',
  title: 'Shewhart charts (xbar, R, S)',
  name: 'Shewhart charts (xbar, R, S)',
  icon: 'ti-chart-line',

  left: { content_var: srcVariableList({ action: 'move' }) },
  right: {
    chartTypeXbarChk: checkbox({ label: 'xbar chart', state: 'checked' }),
    chartTypeRChk: checkbox({ label: 'R chart' }),
    chartTypeSChk: checkbox({ label: 'S chart' }),
    ...variableToGroup(),
    variableControlLimits: rowNumbers(
      'Rows to be discarded if any before grouping for variable control limits (i.e. variable sample sizes)  e.g. specify as 1:25 or 1,4,5,7:12',
    ),
    ...groupedVariables(),
    nsigmas,
    confidence_level: confidenceLevel,
    ...furtherLines,
    xbarStddev: deviationMethod('Xbar', ['RMSDF', 'UWAVE-R', 'UWAVE-SD', 'MVLUE-R', 'MVLUE-SD']),
    RStddev: deviationMethod('R', ['UWAVE-R', 'MVLUE-R']),
    SStddev: deviationMethod('S', ['UWAVE-SD', 'MVLUE-SD', 'RMSDF']),
    ...printing,
    ocCurvesChk: ocCurves,
  },
  bottom: phasesAndTests,
  checkFirst: ['phaseNames', 'nsigmas', 'confidence_level', 'digits', 'lower', 'upper'],

  makes: shownSamples,

  code(chosen, context) {
    const method = (name: string) => ({ 'std.dev': rString(name) });
    const charts = {
      ...(chosen.chartTypeXbarChk && { xbar: method(chosen.xbarStddev) }),
      ...(chosen.chartTypeRChk && { R: method(chosen.RStddev) }),
      ...(chosen.chartTypeSChk && { S: method(chosen.SStddev) }),
    };
    // Samples that have lost rows differ in size, for which there are no such curves.
    const ocCurvesChk = chosen.ocCurvesChk && !chosen.variableControlLimits.trim();
    return drawCharts(chartSamples(chosen, context), charts, { ...chosen, ocCurvesChk });
  },

  help: {
    r: 'help(plot.qcc.spc.phases, package = Kivora)',
    body: `
**Description**

Shows whether a process that is measured in samples is under control: whether the samples differ only by chance.

- **xbar chart**: the means of the samples
- **R chart**: their ranges, for small samples
- **S chart**: their standard deviations, for samples of ten or more

Look at the R or S chart first: the limits of the xbar chart only mean something while the spread is steady.

**Data**

- Option 1 takes a variable with all values below each other, and one that tells which sample each belongs to
- Option 2 takes a variable for the first value of each sample, one for the second, and so on

**Standard deviation**

The limits come from what samples vary within: their ranges (\`-R\`) or standard deviations (\`-SD\`), averaged with equal weights
(\`UWAVE\`) or with more weight on larger samples (\`MVLUE\`), or all pooled (\`RMSDF\`).
${aboutControlCharts}

**Operating characteristic curves**

How likely one sample misses a change, by the size of the change.`,
  },
});
