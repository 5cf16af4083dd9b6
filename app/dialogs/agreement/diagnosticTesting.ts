import { defineDialog, dstVariable, numeric, r, rString, srcVariableList } from '../base';
import { confidenceLevel } from './raters';

export const diagnosticTesting = defineDialog({
  id: 'diagnosticTesting',
  title: 'Diagnostic Testing',
  name: 'Diagnostic Testing',
  icon: 'ti-stethoscope',

  left: { content_var: srcVariableList({ action: 'move' }) },
  right: {
    outvar: dstVariable({
      label: 'Outcome Variable (1=positive, 0=negative):',
      filter: numeric,
      required: true,
    }),
    testvar: dstVariable({
      label: 'Test Variable (1=positive, 0=negative):',
      filter: numeric,
      required: true,
    }),
    cilevel: confidenceLevel,
  },

  code: ({ outvar, testvar, cilevel }, { dataset }) => r`
    KivoDiagnosticTest(
      test = ${dataset}$${testvar},
      outcome = ${dataset}$${outvar},
      conf.level = ${cilevel}) %>%
      KivoFormat(
        outputTableRenames = c(
          ${rString(`Frequency Table: Test = ${testvar} vs Outcome = ${outvar}`)},
          ${rString(`Diagnostic Testing Statistics with ${cilevel} Level Confidence Intervals`)}))
  `,

  help: {
    r: 'help(epi.tests, package=epiR)',
    body: `
**Description**

Tells how well a test finds what it looks for, such as a disease, when the truth is known from elsewhere. Both variables must be
numbers, with 1 for positive and 0 for negative.

**Usage**

    epiR::epi.tests(table(factor(test, 1:0), factor(outcome, 1:0)), conf.level = 0.95)

**Arguments**

- \`dat\`: the table of test and outcome, positive results first
- \`conf.level\`: how sure the confidence intervals are to hold the true values

**Value**

- Sensitivity and specificity: the share of positive cases that test positive, and of negative ones that test negative
- Predictive values: the share of positive tests, and of negative ones, that are right
- Diagnostic accuracy: the share of all tests that are right
- Likelihood ratios: how much more often a result comes with positive cases than with negative ones
- Youden's index: sensitivity plus specificity minus 1; its inverse is the number needed to diagnose, the tests that it takes for
  one more right result
- Diagnostic odds ratio: how much greater the odds of a positive test are for positive cases
- Apparent and true prevalence: the share of cases that test positive, and of those that are

**Package**

epiR

**Help**

For more, run \`help(epi.tests, package = epiR)\`.`,
  },
});
