# Loads the packages of a method of caret; tells which of them are not installed.
loadReqModelPackage <- function(method) {
  packages <- caret::getModelInfo(method, regex = FALSE)[[method]]$library
  missing <- Filter(function(package) !suppressWarnings(require(package, character.only = TRUE)), packages)
  if (length(missing)) cat(method, "needs packages that are not installed:", toString(missing), "\n")
  !length(missing)
}
