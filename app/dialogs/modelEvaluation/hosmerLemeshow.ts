import { defineDialog, dstVariable, labelVar, modelSelector, r, rString, srcVariableList } from '../base';

export const hosmerLemeshow = defineDialog({
  id: 'hosmerLemeshow',
  title: 'Hosmer-Lemeshow Test',
  name: 'Hosmer-Lemeshow Test',
  icon: 'ti-letter-h',
  splitProcessing: false,

  head: {
    label1: labelVar({
      label: 'NOTE: THE ACTIVE DATASET MUST BE THE SAME DATASET USED TO BUILD THE MODEL',
      h: 6,
    }),
    modelselector1: modelSelector({
      label: 'Select a generalized linear model (model of class glm):',
      classes: ['lm', 'glm'],
    }),
  },
  left: { content_var: srcVariableList() },
  right: {
    destination: dstVariable({
      label: 'Target variable:',
      filter: 'Numeric|Logical|Ordinal|Nominal|Scale',
      required: true,
    }),
  },

  code: ({ modelselector1: model, destination }, { dataset }) => r`
    if (ModelMatchesDataset(${rString(model)}, ${rString(dataset)})$success) {
      KivoHosmerLemeshow(
        KivoFittedValues(${model}, ${dataset}),
        ${dataset}$${destination},
        cases = KivoCases(${model}, ${dataset})) %>%
        KivoFormat()
    }
  `,

  help: {
    r: 'help(fitted, package=stats)',
    body: `
**Description**

Tests whether the chances that a logistic model gives are right: of the rows with a chance of about 30%, does the outcome come
true in about 30%? The rows are put into ten groups, and what was observed is compared with what the model expects there.

**Usage**

    KivoHosmerLemeshow(fit = fitted(model), obs = people$survived)

**Arguments**

- \`fit\`: the chances that the model gives
- \`obs\`: the target variable, which has two values. The second one is the outcome

**Results**

The C statistic has groups of equally many rows, the H statistic groups of equally wide spans of chances. A small p-value says
that the model does not suit the data. Programs draw the borders between groups in different ways, so their figures differ a
little.

**Package**

Kivora`,
  },
});
