/** The dialogs that tell something about one model of the session. */
import { defineDialog, labelVar, modelSelector, r } from '../base';
import { showTable } from '../base/results';

interface AboutOneModel {
  id: string;
  title: string;
  name: string;
  icon: string;
  classes: string[];
  /** What the classes are called. */
  kinds?: string;
  /** `false`: the R function doesn't take tuned models. */
  tuned?: false;
  code(model: string): string;
  help: HelpOnFunction;
}

interface HelpOnFunction {
  of: string;
  package: string;
  description: string;
  usage: string;
  results: string;
}

export const helpOnFunction = ({ of, package: library, description, usage, results }: HelpOnFunction) => ({
  r: `help(${of}, package='${library}')`,
  body: r`
**Description**

${description}

**Usage**

    ${usage}

**Results**

${results}

**Package**

${library}

**Help**

For more, run \`help(${of}, package = ${library})\`.`,
});

export const aboutOneModel = ({ classes, kinds, tuned, code, help, ...its }: AboutOneModel) =>
  defineDialog({
    ...its,
    splitProcessing: false,
    page: {
      ...(kinds && {
        label1: labelVar({
          label: `Select a model of one of the following classes (class in parenthesis): ${kinds}`,
        }),
      }),
      modelselector1: modelSelector({ classes, tuned }),
    },
    code: ({ modelselector1 }) => code(modelselector1),
    help: helpOnFunction(help),
  });

export const regressions = {
  classes: ['lm', 'glm', 'polr', 'multinom'],
  kinds:
    'Linear model (lm), Generalized linear models (glm), Ordered Logistic Or Probit Regression (polr), Multinomial Log-Linear Models (multinom)',
};

export const linearModels = {
  classes: ['lm', 'glm'],
  kinds: 'Linear model (lm), Generalized linear models (glm)',
};

export const tidiedModels = {
  classes:
    'lm glm multinom polr glmnet rlm rq lognet coxph lme survreg survfit factanal lmerModLmerTest'.split(' '),
  kinds:
    'Linear models (lm), Generalized linear models (glm), Multinomial log-linear (multinom), Quantile regression (rq), Robust linear regression (rlm), Survival curve object (survfit), Linear mixed effects model (lme, lmerModLmerTest), Proportional hazards regression object (coxph), Parametric survival regression model (survreg), Ordered logistic/Probit regression (polr), Factor analysis (factanal), Lasso and Elastic-net regularized generalized linear models (glmnet)',
};

/** R text that shows figures of a model above the number of its rows. */
export const showFit = (model: string, figures: string, title = '') =>
  showTable(figures, title, `KivoFitNotes(${model})`);

/** R text that a function of broom's tells about a model. */
export const broomTable = (tells: 'glance' | 'tidy', model: string, title: string) => r`
  # Mixed models need one more package
  if (inherits(${model}, c("lme", "merMod"))) require(broom.mixed)
  ${showFit(model, `broom::${tells}(KivoFinalModel(${model}))`, title)}`;
