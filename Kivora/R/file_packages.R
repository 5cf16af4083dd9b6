# The datasets that packages bring along, named as the list of them does: "beaver1 [datasets]".

# The datasets of the packages, each as "name [package]".
KivoGetDatasetNameTitle <- function(package = "All_Installed_Packages") {
  if (identical(package, "All_Installed_Packages")) package <- .packages(all.available = TRUE)
  found <- utils::data(package = package)$results
  # An item may tell its file too, as in "beaver1 (beavers)".
  paste0(sub(" .*", "", found[, "Item"]), " [", found[, "Package"], "]", recycle0 = TRUE)
}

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
  # The package may know how its own kinds of data become a table.
  requireNamespace(RPkgName, quietly = TRUE)
  put_dataset(datasetname, as_frame(loaded[[datasetobj]]))
  note_saved(datasetname)
}
