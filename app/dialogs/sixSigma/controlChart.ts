/** What the Shewhart charts ask about their limits and phases, and the R text that draws them. */
import {
  checkbox,
  input,
  inputSpinner,
  labelVar,
  optionsVar,
  quoted,
  r,
  rCall,
  rString,
  selectVar,
  ticked,
  typedTexts,
  typedVector,
  when,
} from '../base';
import type { ValuesOf } from '../base/define';
import { paragraphs, removeWorking, rowNumbers, type Samples } from './chartData';
import { number, sigmas } from './numbersAndTexts';
import { chooseTests, specialCauses } from './specialCauses';

export const nsigmas = sigmas('. It is ignored when the confidence.level argument is provided');

export const confidenceLevel = number(
  'Confidence Level - value between 0 and 1 specifying the confidence level of the computed probability limits',
);

export const deviationMethod = (chart: string, options: string[]) =>
  selectVar({
    label: `${chart} chart - Standard deviation method to be used`,
    options,
    default: options[0],
  });

export const digits = (value: number) =>
  inputSpinner({
    label: 'Digits - number of digits to display',
    min: 0,
    max: 15,
    whole: true,
    value,
    required: true,
  });

export const furtherLines = {
  upper: number('USL - numeric value of upper specification limit to plot a USL line'),
  lower: number('LSL - numeric value of lower specification limit to plot a LSL line'),
  sdWarnLimits: input({
    label:
      'Add additional limit lines (comma separated) on the plot at the specific std. deviations (e.g. 1.5, 2)',
    allow_spaces: true,
  }),
  digits: digits(2),
};

export const printing = {
  printStatChk: checkbox({ label: 'Print stats in addition to charts', state: 'checked' }),
  printObjectSummaryChk: checkbox({ label: 'Print QCC object summary' }),
};

export const ocCurves = checkbox({
  label: 'Plot operating characteristic curves where applicable (must have equal sample sizes)',
});

type Phase = 2 | 3 | 4 | 5 | 6 | 7 | 8 | 9 | 10;
const laterPhases: Phase[] = [2, 3, 4, 5, 6, 7, 8, 9, 10];
const asTyped = 'to be used to Chart ( e.g.  specify as 1:25 or 1,4,5,7:12)';
const usualNames = [1, ...laterPhases].map((phase) => `Phase ${phase}`).join(', ');

export const samplesToChart = (several = false) => ({
  rowsTobeUsed: rowNumbers(`Grouped Rows ${asTyped}`, several),
  rowsTobeUsedAsNewData: rowNumbers(
    'New Data - grouped Rows to be used as New Data to Chart ( e.g.  specify as 1:25 or 1,4,5,7:12) - new data to plot but not included in the computations',
    several,
  ),
});

const phases = {
  ...samplesToChart(),
  additionalPhasesLabel: labelVar({
    label:
      'Specify data to Chart additional phases (limited to max of 10 phases to be practical to plot on a single chart)',
  }),
  ...(Object.fromEntries(
    laterPhases.map((phase) => [
      `rowsTobeUsedPhase${phase}`,
      rowNumbers(`Phase ${phase} Grouped Rows ${asTyped}`),
    ]),
  ) as Record<`rowsTobeUsedPhase${Phase}`, ReturnType<typeof rowNumbers>>),
  phaseNames: input({
    label:
      'Specify phase names (comma separated) for a multi-phase chart - default phase names are Phase 1, Phase 2, ...',
    type: 'character',
    allow_spaces: true,
    value: usualNames,
  }),
};

/** Long, and seldom needed. */
export const phasesAndTests = {
  phasesPanel: optionsVar({ name: 'Phases', content: phases }),
  testsPanel: optionsVar({ name: 'Tests for special causes', content: specialCauses }),
};

type Chosen = ValuesOf<typeof furtherLines & typeof printing & typeof phases & typeof specialCauses> & {
  nsigmas: string;
  confidence_level?: string;
  ocCurvesChk?: boolean;
};

/** The rows of each phase that has any, and the phases' names where they are not the usual ones. */
function phaseArguments(chosen: Chosen) {
  const names = typedTexts(chosen.phaseNames);
  const typed = [chosen.rowsTobeUsed, ...laterPhases.map((phase) => chosen[`rowsTobeUsedPhase${phase}`])];
  const used = typed
    .map((text, at) => ({ rows: typedVector(text), name: names[at] ?? `Phase ${at + 1}` }))
    .filter((phase) => phase.rows);
  const usual = used.every(({ name }, at) => name === `Phase ${at + 1}`);
  return {
    'phases.data.list': when(used.length, `list(${used.map((phase) => phase.rows).join(', ')})`),
    'phase.names': when(!usual, `c(${quoted(used.map(({ name }) => name))})`),
  };
}

/** R text that draws charts of the same samples, by their types, and tells what they found. */
export function drawCharts(source: Samples, charts: Record<string, Record<string, string>>, chosen: Chosen) {
  const { name, samples, code } = source;
  const limits = Object.entries({ lsl: chosen.lower, usl: chosen.upper }).filter(([, limit]) => limit.trim());
  const shared = {
    newdata: typedVector(chosen.rowsTobeUsedAsNewData),
    ...phaseArguments(chosen),
    nsigmas: when(Number(chosen.nsigmas) !== 3, chosen.nsigmas),
    'confidence.level': chosen.confidence_level ?? '',
    'spec.limits': when(limits.length, `list(${limits.map((limit) => limit.join(' = ')).join(', ')})`),
    'additional.sigma.lines': typedVector(chosen.sdWarnLimits),
    'mark.test.number': when(!chosen.markTestNumberChk, 'FALSE'),
  };
  const told = ticked({
    'print.test.summary': chosen.printTestSummaryChk,
    'print.test.detail': chosen.printTestDetailChk,
    'print.qcc.object.summary': chosen.printObjectSummaryChk,
  });
  const tellsAny = chosen.printStatChk || Object.keys(told).length > 0;
  const statistics = { 'print.stats': when(!chosen.printStatChk, 'FALSE') };
  const types = Object.keys(charts);
  return paragraphs(
    code,
    r`
      # The tests for special causes that the charts perform
      ${chooseTests(chosen, chosen.digits)}
      cat(${rString(`Charts selected: ${types.join(',')}`)})`,
    ...types.map(
      (type) => r`
        KivoFormat(${rString(`Chart Type: ${type} for ${name}`)})
        KivoChart <- ${rCall('plot.qcc.spc.phases', {
          type: rString(type),
          data: samples,
          'data.name': rString(name),
          ...charts[type],
          ...shared,
        })}
        ${when(tellsAny, rCall('print.qcc.spc.phases', 'KivoChart', statistics, told))}
        ${when(chosen.ocCurvesChk, `KivoFormat(${rString(`Chart Type: ${type} OC curves for ${name}`)})`)}
        ${when(chosen.ocCurvesChk, 'KivoOCCurves(KivoChart$qcc.objects[[1]])')}`,
    ),
    removeWorking(source, when(types.length, 'KivoChart')),
  );
}
