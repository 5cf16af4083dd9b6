import {
  CannotRun,
  checkbox,
  defineDialog,
  r,
  rCall,
  rString,
  selectVar,
  srcVariableList,
  typedVector,
  when,
} from '../base';
import {
  chartSamples,
  groupedVariables,
  paragraphs,
  removeWorking,
  rowNumbers,
  shownSamples,
  variableToGroup,
} from './chartData';
import { digits, samplesToChart } from './controlChart';
import { number, sigmas } from './numbersAndTexts';

export const processCapabilityQcc = defineDialog({
  id: 'processCapabilityQcc',
  title: 'Process Capability (qcc pkg)',
  name: 'Process Capability(qcc)',
  icon: 'ti-chart-ppf',

  left: { content_var: srcVariableList({ action: 'move' }) },
  right: {
    ...variableToGroup({
      option: 'Option 1: Select a variable from the dataset (optionally that may need to be grouped)',
      variable: 'Variable (observed data) to chart (for xbar and xbar.one)',
      grouping: 'Grouping Variable (needed for xbar and not needed for xbar.one)',
    }),
    variableControlLimits: rowNumbers(
      'Rows to be discarded if any before grouping for variable control limits e.g. specify as 1:25 or 1,4,5,7:12',
      true,
    ),
    ...groupedVariables(
      'Option 2: Select the variables from the Dataset if already grouped (for xbar - not for xbar.one)',
    ),
    lower: number(
      'LSL - numeric value of lower specification limit (type NA to specify one-sided specification limits)',
      'NA',
    ),
    upper: number(
      'USL - numeric value of upper specification limit (type NA to specify one-sided specification limits)',
      'NA',
    ),
    target: number('Target specification limits (optional)'),
    rowsTobeUsed: samplesToChart(true).rowsTobeUsed,
    nsigmas: sigmas(),
    confidence_level: number(
      'A numeric value between 0 and 1 specifying the level to use for computing confidence intervals',
      '0.95',
    ),
    stddev: selectVar({
      label: 'Standard deviation method for calculating xbar (for group size > 1)',
      options: ['RMSDF', 'UWAVE-R', 'UWAVE-SD', 'MVLUE-R', 'MVLUE-SD'],
      default: 'RMSDF',
    }),
    digits: digits(6),
    summaryPlotChk: checkbox({
      label: 'Plot the underlying xbar and xbar.one charts used for computing the process capability',
    }),
  },

  makes: shownSamples,

  code(chosen, context) {
    const [lower, upper] = [chosen.lower.trim(), chosen.upper.trim()];
    if (lower === 'NA' && upper === 'NA')
      throw new CannotRun('Process Capability', 'LSL or USL or both must be specified');

    const chosenRows = typedVector(chosen.rowsTobeUsed);
    const { variableSelcted: variable, groupingVariable, variableControlLimits: discarded } = chosen;
    const single = chosen.gpbox1 === 'variable' && variable && !groupingVariable;
    const source = single
      ? { name: variable, samples: `${context.dataset}$${variable}${when(discarded, `[-c(${discarded})]`)}` }
      : chartSamples(chosen, context);
    const data = source.samples + when(chosenRows, single ? `[${chosenRows}]` : `[${chosenRows}, ]`);
    const indices = (kind: 'overall' | 'potential', type: string, method: string) => r`
      KivoChart <- ${rCall('KivoControlChart', data, {
        type: rString(type),
        'std.dev': rString(method),
        nsigmas: when(Number(chosen.nsigmas) !== 3, chosen.nsigmas),
        'data.name': rString(source.name),
      })}
      ${rCall('process.capability.enhanced', 'KivoChart', {
        'spec.limits': `c(${lower}, ${upper})`,
        target: chosen.target,
        'capability.type': rString(kind),
        nsigmas: when(Number(chosen.nsigmas) !== 3, chosen.nsigmas),
        'confidence.level': when(Number(chosen.confidence_level) !== 0.95, chosen.confidence_level),
        digits: chosen.digits,
      })}
      ${when(chosen.summaryPlotChk, 'plot(KivoChart)')}`;
    return paragraphs(
      source.code,
      `# By how all values vary\n${indices('overall', 'xbar.one', 'SD')}`,
      single
        ? `# By how much each value differs from the one before\n${indices('potential', 'xbar.one', 'MR')}`
        : `# By how values vary within the samples\n${indices('potential', 'xbar', chosen.stddev)}`,
      removeWorking(source, 'KivoChart'),
    );
  },

  help: {
    r: 'help(process.capability.enhanced, package = Kivora)',
    body: `
**Description**

Tells how well a process can keep within its specification limits. Make sure first that it is under control, with a control
chart: otherwise the indices say nothing about tomorrow.

**Indices**

- **Overall** (Pp, PPL, PPU, Ppk): from how all values vary. This is what the customer gets
- **Potential** (Cp, CPL, CPU, Cpk): from how values vary within samples. This is what the process could do if its mean were
  steady
- Pp and Cp compare the room between the limits with the spread of the process. PPL and CPL look at the lower limit alone, PPU and
  CPU at the upper one, and Ppk and Cpk at the nearer one
- Cpm also counts how far the mean is from the target, which is midway between the limits unless you give it

1 means that the process just fits; 1.33 or more is what is usually asked for.

**Data**

As for the Shewhart charts: a variable with its grouping variable, or variables that are already grouped. Single values need no
grouping variable. Type \`NA\` for a limit that there is not.`,
  },
});
