import { aboutOneModel } from './oneModel';

export const summarizeAModel = aboutOneModel({
  id: 'summarizeAModel',
  title: 'Summarize A Model',
  name: 'Summarize a model',
  icon: 'ti-report-analytics',
  classes: `
    lm glm coxph coxphlist gls lme lmlist loess loglm mlm multinom negbin nls polr quantmod survreg survreglist rpart
    xgb.Booster lmerModLmerTest nnet NaiveBayes naiveBayes nn mlp randomForest adaboost fast_adaboost real_adaboost blasso
    gbm C5.0 BinaryTree knn3 glmnet lognet train`
    .trim()
    .split(/\s+/),
  code: (model) => `KivoFormat(KivoModelSummary(${model}))`,
  help: {
    of: 'summary',
    package: 'base',
    description: 'Shows what a model has found out.',
    usage: 'summary(model)',
    results: `
Regressions show their coefficients with standard errors and p-values, and how well they fit. Trees, forests and neural networks
show how they are built.`,
  },
});
