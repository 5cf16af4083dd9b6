/** What the dialogs have in common that compare several models. */
import { defineDialog, labelVar, modelSelector, r } from '../base';

export const comparedClasses =
  'lm glm coxph gls lme loglm negbin nls survreg lmerModLmerTest polr multinom loess'.split(' ');

export const comparedKinds = () => ({
  label2: labelVar({ label: 'Select models of the following classes (R class is in parenthesis below)' }),
  label3: labelVar({
    label:
      'Linear models (lm), Generalized linear model (glm), Linear mixed effects model (lme), Ordered Logistic or Probit Regression (polr), Proportional hazard model (coxph), Linear model using generalized least squares (gls), Survival regression model (survreg), Local Polynomial Regression Fitting (loess), Non-linear least square model (nls), Multinomial Log-Linear Models (multinom)',
  }),
  label4: labelVar({ label: '**NOTE: Models created from Model Tuning (class train) are not supported' }),
});

/** Puts models side by side. */
export const severalModels = (its: { id: string; title: string; icon: string; does: string }) =>
  defineDialog({
    id: its.id,
    title: its.title,
    name: its.title,
    icon: its.icon,
    splitProcessing: false,
    page: {
      label1: labelVar({ label: its.does }),
      ...comparedKinds(),
      modelselector1: modelSelector({
        label: 'Select one or more models to compare:',
        classes: comparedClasses,
        tuned: false,
        multiple: true,
      }),
    },
    code: ({ modelselector1: models }) => r`
      KivoCompareModels(${models}) %>%
        KivoFormat(singleTableOutputHeader = "Statistical Model Comparison")
    `,
    help: {
      r: "help(anova,package='stats')",
      body: `
**Description**

Puts models side by side, each in a column of its own.

**Results**

- The coefficient of each term, with its standard error in parentheses. Stars mark those that differ from zero by more than
  chance: \\* p < 0.05, \\*\\* p < 0.01, \\*\\*\\* p < 0.001
- How well each model fits. R-squared and the log-likelihood are larger for a better fit; AIC and BIC, which also count the
  coefficients that it takes, are smaller. They compare only models of the same rows

**Help**

To test whether one of two nested models is better, take Compare Models.`,
    },
  });
