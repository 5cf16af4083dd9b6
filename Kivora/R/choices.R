# What the dialogs offer to choose from.

# The datasets of the packages, each as "name [package]".
KivoGetDatasetNameTitle <- function(package = "All_Installed_Packages") {
  if (identical(package, "All_Installed_Packages")) package <- .packages(all.available = TRUE)
  found <- utils::data(package = package)$results
  # An item may tell its file too, as in "beaver1 (beavers)".
  paste0(sub(" .*", "", found[, "Item"]), " [", found[, "Package"], "]", recycle0 = TRUE)
}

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

KivoSortDataset <- function(alphabeticalSort = TRUE, data) {
  data[order(names(data), decreasing = !alphabeticalSort)]
}

variance <- function(x, ...) stats::var(x, ...)

pigamma <- function(x, deriv = 0) psigamma(x, deriv)
