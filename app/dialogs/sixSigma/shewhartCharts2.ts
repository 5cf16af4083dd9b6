import {
  CannotRun,
  checkbox,
  defineDialog,
  dstVariable,
  numeric,
  srcVariableList,
  when,
  withoutDates,
} from '../base';
import { drawCharts, furtherLines, nsigmas, ocCurves, phasesAndTests, printing } from './controlChart';
import { aboutControlCharts } from './controlChartHelp';

export const shewhartCharts2 = defineDialog({
  id: 'shewhartCharts2',
  title: 'Shewhart charts (p, np, c, u)',
  name: 'Shewhart charts (P, NP, C, U)',
  icon: 'ti-chart-dots-2',

  left: { content_var: srcVariableList({ action: 'move' }) },
  right: {
    chartTypePChk: checkbox({ label: 'p chart', state: 'checked' }),
    chartTypeNPChk: checkbox({ label: 'np chart' }),
    chartTypeCChk: checkbox({ label: 'c chart' }),
    chartTypeUChk: checkbox({ label: 'u chart' }),
    variableSelcted2: dstVariable({ label: 'Variable (observed data) to chart', filter: numeric }),
    sizes: dstVariable({
      label:
        'Required for p, np, and u charts, but optional for c charts - variable with values specifying the sample sizes associated with each group',
      filter: withoutDates,
    }),
    nsigmas,
    ...furtherLines,
    ...printing,
    ocCurvesChk: ocCurves,
  },
  bottom: phasesAndTests,
  checkFirst: ['phaseNames', 'nsigmas', 'digits', 'lower', 'upper'],

  code({ variableSelcted2: variable, sizes, ...chosen }, { dataset }) {
    if (!variable) throw new CannotRun('Nothing to chart', 'Choose a variable to chart.');
    const types = {
      p: chosen.chartTypePChk,
      np: chosen.chartTypeNPChk,
      c: chosen.chartTypeCChk,
      u: chosen.chartTypeUChk,
    };
    const charts = Object.entries(types)
      .filter(([, drawn]) => drawn)
      .map(([type]) => [type, { sizes: when(sizes, `${dataset}$${sizes}`) }]);
    const source = { name: variable, samples: `${dataset}$${variable}` };
    return drawCharts(source, Object.fromEntries(charts), chosen);
  },

  help: {
    r: 'help(plot.qcc.spc.phases, package = Kivora)',
    body: `
**Description**

Shows whether a process is under control when its samples are inspected and counted instead of measured.

- **p chart**: the proportion of defective units in each sample
- **np chart**: their number
- **c chart**: the number of defects, of which a unit can have several
- **u chart**: the number of defects per unit

The variable holds the counts, a row for each sample. The sample sizes say how many units were inspected. Limits are narrower
for larger samples.
${aboutControlCharts}`,
  },
});
