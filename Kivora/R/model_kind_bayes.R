# Naive Bayes: klaR::NaiveBayes() and e1071::naiveBayes().

predictions.NaiveBayes <- function(model, data) {
  likeliest(stats::predict(model, data[model$varnames])$posterior, model$levels, data)
}

known_columns.NaiveBayes <- function(model) kinds_of(model$x)

predictions.naiveBayes <- function(model, data) {
  likeliest(stats::predict(model, data, type = "raw"), model$levels, data)
}

known_columns.naiveBayes <- function(model) {
  Map(function(table, is_number) if (is_number) numeric() else factor(NULL, colnames(table)),
      model$tables, model$isnumeric)
}

fitted_columns.naiveBayes <- function(model) names(model$tables)

fitted_columns.NaiveBayes <- fitted_columns.naiveBayes

# A row's other values have to do.
needed_variables.naiveBayes <- function(model) character()
