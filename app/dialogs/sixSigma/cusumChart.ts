import { defineDialog, srcVariableList } from '../base';
import { shownSamples } from './chartData';
import { samplesToChart } from './controlChart';
import { number } from './numbersAndTexts';
import { aboutSmallShifts, drawSmallShifts, summaryAndData } from './smallShifts';

export const cusumChart = defineDialog({
  id: 'cusumChart',
  title: 'Cusum chart',
  name: 'Cusum chart',
  icon: 'ti-trending-up',

  left: { content_var: srcVariableList({ action: 'move' }) },
  right: {
    ...summaryAndData,
    decisionInterval: number(
      'decision Interval - the number of standard errors of the summary statistics at which the cumulative sum is out of control',
      '5',
    ),
    seShift: number(
      'Shift - the amount of shift to detect in the process, measured in standard errors of the summary statistics',
      '1',
    ),
    ...samplesToChart(true),
  },

  makes: shownSamples,

  code({ decisionInterval, seShift, ...chosen }, context) {
    const options = { 'decision.interval': decisionInterval, 'se.shift': seShift };
    return drawSmallShifts({ name: 'Cusum', by: 'KivoCusum', options }, chosen, context);
  },

  help: {
    r: 'help(KivoCusum, package = Kivora)',
    body: `
**Description**

Adds up how far the means of the samples are from the center line, above and below. So it finds a small shift that lasts, which
a Shewhart chart may miss for long. Where the line leaves the limits, the mean has shifted; it did so about where the line began
to climb.

- **Decision interval**: how far the limits are out, usually 4 or 5 standard errors
- **Shift**: the change that matters to you. Deviations of less than half of it are not added up
${aboutSmallShifts}`,
  },
});
