/** What the dialogs for repeated measures analyses of variance ask for, and their help. */
import {
  checkbox,
  dstVariable,
  dstVariableList,
  input,
  labelVar,
  numeric,
  optionsVar,
  withoutDates,
} from '../base';
import { boxMDetails } from './boxM';
import { contrastMethod, pValueAdjustment } from './contrasts';

export const modelName = input({
  label: 'Enter model name',
  type: 'character',
  required: true,
  overwrite: 'dataset',
  value: 'RepMeasuresAnova',
});

export const subjectID = dstVariable({
  label: 'Variable to use as a subject identifier',
  filter: withoutDates,
  required: true,
});

export const betweenSubjects = (label: string) => dstVariable({ label, filter: withoutDates });

export const covariates = dstVariableList({ label: 'Covariates', filter: numeric });

export const repeatedMeasuresOptions = optionsVar({
  content: {
    plotMeansCI: checkbox({ label: 'Plot of means and confidence intervals', state: 'checked' }),
    chk5: checkbox({ label: 'Estimated marginal means', state: 'checked' }),
    label2: labelVar({ label: 'Options for posthocs and simple effects test', h: 6 }),
    combon: contrastMethod(),
    adjust: pValueAdjustment('none'),
    chk3: checkbox({ label: 'Posthocs' }),
    simpleEffectsTest: checkbox({ label: 'Simple effects test' }),
    displayBoxMDetails: boxMDetails,
    brownForsythe: checkbox({ label: 'Brown-Forsythe test' }),
    levenesTest: checkbox({ label: "Levene's test" }),
  },
});

export const repeatedMeasuresHelp = {
  r: "help(aov_ez , package='afex')",
  body: `
**Description**

Tests whether a quantity that was measured several times on the same subjects changes between the measurements.

- There are F statistics for the within-subjects factor, for the between-subjects factor and for their interaction.
- "Additional ANOVA values" holds the mean squared error (MSE) and partial eta squared (pes), the share of the variance
  that an effect explains.
- One within-subjects factor and, if you like, one between-subjects factor are supported.

**Usage**

    aov_ez(data = visits, dv = "weight", id = "patient", within = "month", between = "treatment",
           anova_table = list(es = "pes"))

**Arguments**

- \`data\`: a dataset in the long format, with a row for each subject and measurement
- \`dv\`: the measured quantity
- \`id\`: what tells the subjects apart
- \`within\`: what tells the measurements of a subject apart, such as the month
- \`between\`: what makes groups of subjects, such as the treatment
- \`covariate\`: numeric variables whose influence is taken out; with \`factorize = FALSE\` they stay numeric
- \`anova_table\`: what the ANOVA table holds beside the tests

**Details**

A small p-value says that an effect is there. Where Mauchly's test finds that sphericity does not hold, use the corrected
p-values of Greenhouse and Geisser. Box's M test tells whether the groups vary alike. The simple effects compare the
measurements within each group.

**Value**

The model stays in the session under its name. Its parts are \`anova_table\`, \`aov\`, \`Anova\`, \`lm\` and \`data\`.

**Package**

afex

**Help**

For more, run \`help(aov_ez, package = afex)\`.`,
};
