import { defineDialog } from '../base';
import { count, modelToTune, tune, tunedModelName, tuningHelp } from './tuning';

export const kFoldCrossValidation = defineDialog({
  id: 'kFoldCrossValidation',
  title: 'Build a tuned model with k-Fold cross validation',
  name: 'K-Fold Cross Validation',
  icon: 'ti-layout-columns',

  head: {
    modelname: tunedModelName(),
    folds: count('Enter the number of folds'),
  },
  ...modelToTune(),

  code: ({ folds, ...chosen }, context) => tune(chosen, context, { method: '"cv"', number: folds.trim() }),

  help: {
    r: 'help(train, package=caret)',
    body: tuningHelp(
      `To compare them, it splits the rows at random into parts of the same size (folds), and predicts each part by a model fitted to the
others.`,
      'method = "cv", number = 10',
      `- \`number\`: the number of folds; 5 or 10 are usual`,
    ),
  },
});
