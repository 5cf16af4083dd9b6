# What to do about packages that code needs and R doesn't find.

unavailable_packages <- c(
  fastAdaboost = "is no longer on CRAN. Choose another type of model, such as gbm.",
  neuralnet = if (getRversion() < "4.5") "CRAN has for R 4.5 and newer only."
)

# The program's own packages are beside this one.
lacking_packages <- function(names, library = dirname(system.file(package = "Kivora"))) {
  unavailable <- intersect(names, names(unavailable_packages))
  if (length(unavailable)) names <- unavailable[1]
  several <- length(names) > 1
  are <- if (several) "are" else "is"
  # That one is not on CRAN.
  installer <- if ("logicFS" %in% names) "install.packages(\"BiocManager\")\nBiocManager::install(" else "install.packages("
  paste0(
    "This needs the R package", if (several) "s", " ", toString(names), ", which ",
    if (length(unavailable)) unavailable_packages[[names]]
    else if (any(names %in% coming_packages(library))) paste(are, "being installed. The foot of the window says how far that is.")
    else if (all(dir.exists(file.path(library, "newer", names)))) {
      "came after R had started. Press Restart R, above the results, then run this again."
    }
    else paste0(
      are, " not installed. To install, run:\n", installer, if (several) "c(", toString(dQuote(names, FALSE)), if (several) ")", ")"
    ),
    "\n"
  )
}

# The set-up notes there what it installs while the window is open.
coming_packages <- function(library) {
  notes <- file.path(library, "found.json")
  if (file.exists(notes)) names(Filter(function(found) identical(found, "coming"), jsonlite::read_json(notes)$packages))
}
