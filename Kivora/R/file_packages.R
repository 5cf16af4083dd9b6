# The datasets that packages bring along, named as the list of them does: "beaver1 [datasets]".

#' Datasets of packages
#'
#' `KivoLoadRpkgDataset()` copies a dataset of a package to the session, as a data frame. `KivoGetDatasetNameTitle()`
#' lists the datasets that there are, each as in `"beaver1 [datasets]"`; the others take such an entry apart.
#' @param package the names of the packages to look into
#' @examples
#' KivoLoadRpkgDataset("beaver1", RPkgName = "datasets")
#' head(beaver1)
KivoGetDatasetNameTitle <- function(package = "All_Installed_Packages") {
  if (identical(package, "All_Installed_Packages")) package <- .packages(all.available = TRUE)
  found <- utils::data(package = package)$results
  # An item may tell its file too, as in "beaver1 (beavers)".
  paste0(sub(" .*", "", found[, "Item"]), " [", found[, "Package"], "]", recycle0 = TRUE)
}

#' @rdname KivoGetDatasetNameTitle
#' @param entry an entry of the list
KivoGetDatasetNameFromPackageDatasetList <- function(entry) sub(" \\[.*", "", entry)

#' @rdname KivoGetDatasetNameTitle
KivoGetPackageNameFromPackageDatasetList <- function(entry) sub(".* \\[(.*)\\]$", "\\1", entry)

#' @rdname KivoGetDatasetNameTitle
#' @param datasetname what to call the dataset
#' @param datasetobj what the package calls it
#' @param RPkgName the name of the package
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
