/** What the cusum and the EWMA chart have in common. */
import { type Context, checkbox, r, rCall, rString, typedVector, when } from '../base';
import type { ValuesOf } from '../base/define';
import { chartSamples, groupedVariables, paragraphs, removeWorking, variableToGroup } from './chartData';
import type { samplesToChart } from './controlChart';

export const summaryAndData = {
  summaryPrintChk: checkbox({ label: 'Print summary in addition to charts' }),
  ...variableToGroup(),
  ...groupedVariables(),
};

type Chosen = ValuesOf<typeof summaryAndData & ReturnType<typeof samplesToChart>>;

/** R text that makes a chart with a function of the companion package and its own arguments. */
export function drawSmallShifts(
  chart: { name: string; by: string; options: Record<string, string> },
  chosen: Chosen,
  context: Context,
) {
  const source = chartSamples(chosen, context);
  const { name, samples, code } = source;
  const calibration = typedVector(chosen.rowsTobeUsed);
  // New data are compared with what the calibration rows say.
  const newdata = when(calibration, typedVector(chosen.rowsTobeUsedAsNewData));
  return paragraphs(
    code,
    r`
      cat("Charts selected: ${chart.name}")
      KivoFormat(${rString(`${chart.name} chart for ${name} ${newdata ? 'with' : 'without'} new data`)})
      KivoChart <- ${rCall(chart.by, samples, {
        rows: calibration,
        newdata,
        ...chart.options,
        'data.name': rString(name),
      })}
      plot(KivoChart)
      ${when(chosen.summaryPrintChk, 'KivoFormat(summary(KivoChart))')}`,
    removeWorking(source, 'KivoChart'),
  );
}

export const aboutSmallShifts = `
**Data**

- Option 1 takes a variable with all values below each other, and one that tells which sample each belongs to
- Option 2 takes a variable for the first value of each sample, one for the second, and so on
- The rows to chart are numbers of samples, such as \`1:25\`; the process is judged by them. New data are charted after them and
  have no say in the limits; they need the rows to chart. \`26:999\` takes all from the 26th on, also those of later days

To try it, load the dataset \`pistonrings\` of the package qcc, if you have it: *diameter* is the variable to chart, *sample* the
grouping variable, \`1:25\` are the rows to chart and \`30:40\` the new data.`;
