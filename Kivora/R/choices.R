#' What dialogs offer to choose from
#'
#' `returnFactorNamesOfFactorVars()` lists the factors of a dataset, `bivariateLevels()` the levels that a model of a
#' variable can predict.
#' @param datasetName the name of the dataset
#' @param cross not used
#' @examples
#' flowers <- iris
#' returnFactorNamesOfFactorVars("flowers")
#' bivariateLevels("flowers", "Species")
# A chart can be split into panels by these.
returnFactorNamesOfFactorVars <- function(datasetName, cross = FALSE) {
  # A chart dialog also opens when there is no dataset.
  if (datasetName != "") names(Filter(is.factor, get_dataset(datasetName)))
}

#' @rdname returnFactorNamesOfFactorVars
#' @param dependentVariable the name of the variable
bivariateLevels <- function(datasetName, dependentVariable) {
  data <- get_dataset(datasetName)
  values <- data[[find_column(data, dependentVariable)]]
  levels <- if (is.factor(values)) levels(values) else sort(unique(values))
  # Numbers are predicted as such, unless there are only two.
  if (is.numeric(levels) && length(levels) > 2) character() else cell_texts(levels)
}
