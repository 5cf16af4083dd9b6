# The datasets that packages bring along, named as the list of them does: "beaver1 [datasets]".

KivoGetDatasetNameFromPackageDatasetList <- function(entry) sub(" \\[.*", "", entry)

KivoGetPackageNameFromPackageDatasetList <- function(entry) sub(".* \\[(.*)\\]$", "\\1", entry)

# Copies the package's dataset to the session as a data frame.
KivoLoadRpkgDataset <- function(datasetname, datasetobj = datasetname, RPkgName) {
  items <- utils::data(package = RPkgName)$results[, "Item"]
  item <- items[sub(" .*", "", items) == datasetobj]
  if (!length(item)) stop("The package ", RPkgName, " has no dataset called \"", datasetobj, "\".", call. = FALSE)
  # An item tells the file, too, when that has another name: "beaver1 (beavers)".
  loaded <- new.env()
  utils::data(list = sub(".* \\((.*)\\)$", "\\1", item[1]), package = RPkgName, envir = loaded)
  put_dataset(datasetname, as_frame(loaded[[datasetobj]]))
  note_saved(datasetname)
}
