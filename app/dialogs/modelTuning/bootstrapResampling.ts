import { defineDialog } from '../base';
import { count, modelToTune, tune, tunedModelName, tuningHelp } from './tuning';

export const bootstrapResampling = defineDialog({
  id: 'bootstrapResampling',
  title: 'Build a tuned model with Bootstrap Resampling',
  name: 'Bootstrap Resampling',
  icon: 'ti-arrows-shuffle',

  head: {
    modelname: tunedModelName(),
    iterator: count('Enter the number of resampling iterations'),
  },
  ...modelToTune(),

  code: ({ iterator, ...chosen }, context) =>
    tune(chosen, context, { method: '"boot"', number: iterator.trim() }),

  help: {
    r: 'help(train, package=caret)',
    body: tuningHelp(
      `To compare them, it fits the model again and again to as many rows drawn at random, some of them several times, and predicts the rows
that were not drawn.`,
      'method = "boot", number = 25',
      `- \`number\`: the number of resampling iterations; 25 is usual`,
    ),
  },
});
