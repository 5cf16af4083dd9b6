# Models in files of R. The attribute "KivoModel" tells them from whatever else such a file may hold.

KivoSaveModels <- function(models, file) {
  marked <- lapply(mget(models, globalenv()), `attr<-`, "KivoModel", TRUE)
  replace_file(file, "RData", function(new) save(list = models, file = new, envir = list2env(marked)))
  cat("Saved ", toString(models), " in ", file, "\n", sep = "")
}

# Loads all that the file holds and tells which of it are models. Open datasets stay as they are.
KivoLoadModels <- function(file) {
  found <- new.env()
  load(file, found)
  names <- ls(found, all.names = TRUE)
  taken <- Filter(function(name) is.data.frame(get0(name, globalenv(), inherits = FALSE)), names)
  loaded <- mget(setdiff(names, taken), found)
  is_model <- vapply(loaded, function(object) !is.null(attr(object, "KivoModel")), NA)
  list2env(lapply(loaded, `attr<-`, "KivoModel", NULL), globalenv())
  cat(
    "The following models (separated by comma) are loaded from the file:", toString(names(loaded)[is_model]), "\n"
  )
  if (length(taken)) cat("Not loaded, because datasets are called so:", toString(taken), "\n")
  invisible(names(loaded))
}
