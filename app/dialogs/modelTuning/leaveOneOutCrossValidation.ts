import { defineDialog } from '../base';
import { modelToTune, tune, tunedModelName, tuningHelp } from './tuning';

export const leaveOneOutCrossValidation = defineDialog({
  id: 'leaveOneOutCrossValidation',
  title: 'Leave One Out Cross Validation',
  name: 'Leave One Out Cross Validation',
  icon: 'ti-user-minus',

  head: {
    modelname: tunedModelName(),
  },
  ...modelToTune(),

  code: (chosen, context) => tune(chosen, context, { method: '"LOOCV"' }),

  help: {
    r: 'help(train, package=caret)',
    body: tuningHelp(
      `To compare them, it predicts each row by a model fitted to all others. That takes long with many rows.`,
      'method = "LOOCV"',
      ``,
    ),
  },
});
