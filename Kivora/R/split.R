# A split dataset is analysed group by group. Its frame stays whole.

# Splits the dataset by the named factors; none of them ends the split.
KivoSetDataFrameSplit <- function(variables, dataSetNameOrIndex) {
  data <- get_dataset(dataSetNameOrIndex)
  for (variable in variables) find_column(data, variable)
  set_note(dataSetNameOrIndex, "split", variables)
  invisible()
}

KivoGetDatasetSplitInfo <- function(dataSetNameOrIndex) {
  toString(get_note(dataSetNameOrIndex, "split"))
}
