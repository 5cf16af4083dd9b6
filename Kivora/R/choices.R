# What the dialogs offer to choose from.

# The variables that a chart can be split into panels by. Dialogs have always passed `cross`, which changes nothing.
returnFactorNamesOfFactorVars <- function(datasetName, cross = FALSE) {
  # A chart dialog also opens when there is no dataset.
  if (datasetName != "") names(Filter(is.factor, get_dataset(datasetName)))
}

bivariateLevels <- function(datasetName, dependentVariable) {
  data <- get_dataset(datasetName)
  values <- data[[find_column(data, dependentVariable)]]
  levels <- if (is.factor(values)) levels(values) else sort(unique(values))
  # Numbers are predicted as such, unless there are only two.
  if (is.numeric(levels) && length(levels) > 2) character() else cell_texts(levels)
}
