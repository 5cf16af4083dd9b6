import { defineDialog, labelVar, modelSelector, r, radioButton, rString } from '../base';

export const stepwise = defineDialog({
  id: 'stepwise',
  title: 'Stepwise',
  name: 'Stepwise',
  icon: 'ti-stairs',
  splitProcessing: false,

  page: {
    label1: labelVar({
      label: 'Select a model of one of the following classes. (R class is listed in parenthesis below)',
    }),
    label2: labelVar({
      label:
        'Linear model (lm), Generalized linear model (glm), Ordered Logistic/Probit regression (polr), Multinomial Log-Linear Models (multinom)',
    }),
    label3: labelVar({ label: '**NOTE: Stepwise does not work for models built by Model > Tuning (train)' }),
    modelselector1: modelSelector({ classes: ['lm', 'glm', 'multinom', 'polr'], tuned: false }),
    label5: labelVar({ label: 'Direction', h: 6 }),
    backforward: radioButton({
      no: 'dirgrp',
      label: 'backward/forward',
      value: 'backward/forward',
      state: 'checked',
    }),
    forwardback: radioButton({ no: 'dirgrp', label: 'forward/backward', value: 'forward/backward' }),
    backward: radioButton({ no: 'dirgrp', label: 'backward', value: 'backward' }),
    forward: radioButton({ no: 'dirgrp', label: 'forward', value: 'forward' }),
    label6: labelVar({ label: 'Criterion', h: 6 }),
    aic: radioButton({ no: 'rgrp', label: 'AIC', value: 'AIC', state: 'checked' }),
    bic: radioButton({ no: 'rgrp', label: 'BIC', value: 'BIC' }),
  },

  code: ({ modelselector1: model, dirgrp, rgrp }, { dataset }) => r`
    # Models compare only when all their variables are complete
    if (ModelMatchesDataset(${rString(model)}, ${rString(dataset)}, NAinVarsCheck = TRUE)$success) {
      ${model}_stepwise <- KivoStepAIC(${model}, direction = ${rString(dirgrp)}, criterion = ${rString(rgrp)})
      KivoFormat(${model}_stepwise)
    }
  `,

  help: {
    r: "help(stepAIC, package='MASS')",
    body: `
**Description**

Looks for the terms that a model needs. In each step it leaves out or takes in the term that improves the criterion most, and
ends when nothing improves it any more.

Its p-values are too small, because they don't know of the search. Take it to find ideas, not to prove them.

**Usage**

    KivoStepAIC(model, direction = "backward/forward", criterion = "AIC")

**Arguments**

- \`direction\`: "backward" begins with all terms of the model, "forward" with none. With both words, terms may come back or go
  again
- \`criterion\`: "BIC" keeps fewer terms than "AIC"

**Results**

The selected model. It stays in the R session under the name of the model followed by \`_stepwise\`.

**Package**

MASS`,
  },
});
