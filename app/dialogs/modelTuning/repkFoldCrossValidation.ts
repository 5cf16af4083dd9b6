import { defineDialog, labelVar } from '../base';
import { count, modelToTune, tune, tunedModelName, tuningHelp } from './tuning';

export const repkFoldCrossValidation = defineDialog({
  id: 'repkFoldCrossValidation',
  title: 'Build A Tuned Model With Repeated KFold Cross Validation',
  name: 'Repeated KFold Cross Validation',
  icon: 'ti-repeat',

  head: {
    modelname: tunedModelName(),
    label2: labelVar({ label: 'Parameters', h: 6 }),
    folds: count('Enter the number of folds'),
    repeats: count('Enter the number of repeats'),
  },
  ...modelToTune(),

  code: ({ folds, repeats, ...chosen }, context) =>
    tune(chosen, context, { method: '"repeatedcv"', number: folds.trim(), repeats: repeats.trim() }),

  help: {
    r: 'help(train, package=caret)',
    body: tuningHelp(
      `To compare them, it splits the rows at random into parts of the same size (folds), predicts each part by a model fitted to the others, and
does so several times with other parts. The figures are steadier than those of a single cross-validation.`,
      'method = "repeatedcv", number = 10, repeats = 3',
      `- \`number\`: the number of folds; 5 or 10 are usual
- \`repeats\`: how often the rows are split anew`,
    ),
  },
});
