#' Load what a method of caret needs
#'
#' Gives whether all its packages are there, and tells which are not.
#' @param method the name of the method, as for [caret::train()]
#' @examples
#' loadReqModelPackage("rpart")
loadReqModelPackage <- function(method) {
  packages <- caret::getModelInfo(method, regex = FALSE)[[method]]$library
  missing <- Filter(function(package) !suppressWarnings(require(package, character.only = TRUE)), packages)
  if (length(missing)) message(lacking_packages(missing))
  !length(missing)
}

lacking_packages <- function(names) {
  several <- length(names) > 1
  paste0(
    "This needs the R package", if (several) "s", " ", paste(names, collapse = ", "), ", which ",
    if (several) "are" else "is", " not installed. To install, run:\ninstall.packages(",
    if (several) "c(", paste0("\"", names, "\"", collapse = ", "), if (several) ")", ")\n"
  )
}
