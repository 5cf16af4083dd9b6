/** The kinds of models that can be tuned, with the names that the R package caret has for them. */
export const methods: Record<string, string[]> = {
  'Adaboost Classification Trees': ['adaboost'],
  'Bagged Logic Regression': ['logicBag'],
  'Bayesian Ridge Regression': ['bridge'],
  'Boosted Trees': ['gbm', 'xgbTree', 'C5.0'],
  'Decision Trees': ['C5.0Tree', 'ctree', 'rpart'],
  'K Nearest Neighbors': ['knn'],
  'Linear Regression': ['lm', 'lmStepAIC'],
  'Logistic Regression': ['glm', 'glmnet'],
  'Multi-variate Adaptive Regression Spline': ['earth'],
  'Naive Bayes': ['nb'],
  'Neural Network': ['nnet', 'neuralnet', 'dnn', 'mlp'],
  'Random Forest': ['rf', 'cforest', 'ranger'],
  'Robust Linear Regression': ['rlm', 'xgbTree', 'C5.0'],
  'Support Vector Machines': ['svmLinear', 'svmRadial', 'svmPoly'],
};
