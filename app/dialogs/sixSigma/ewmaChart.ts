import { defineDialog, srcVariableList } from '../base';
import { shownSamples } from './chartData';
import { samplesToChart } from './controlChart';
import { number, sigmas } from './numbersAndTexts';
import { aboutSmallShifts, drawSmallShifts, summaryAndData } from './smallShifts';

export const ewmaChart = defineDialog({
  id: 'ewmaChart',
  title: 'EWMA chart',
  name: 'EWMA chart',
  icon: 'ti-wave-sine',

  left: { content_var: srcVariableList({ action: 'move' }) },
  right: {
    ...summaryAndData,
    nsigmas: sigmas(),
    lambda: number('The smoothing parameter (between 0 and 1)', '0.2'),
    ...samplesToChart(true),
  },

  makes: shownSamples,

  code({ nsigmas, lambda, ...chosen }, context) {
    return drawSmallShifts({ name: 'EWMA', by: 'KivoEwma', options: { nsigmas, lambda } }, chosen, context);
  },

  help: {
    r: 'help(KivoEwma, package = Kivora)',
    body: `
**Description**

Charts a moving average of the samples, in which the latest counts most (exponentially weighted moving average). So it finds a
small shift that lasts, which a Shewhart chart may miss for long.

- **Sigma**: how far the limits are out, in standard errors of the average
- **Smoothing parameter**: how much the latest sample counts. Small values, such as 0.1, find small shifts; with 1 it is a
  Shewhart chart
${aboutSmallShifts}`,
  },
});
