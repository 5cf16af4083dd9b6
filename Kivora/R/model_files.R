# Models in files of R. The attribute "KivoModel" tells them from whatever else such a file may hold.

#' Keep models in a file
#'
#' `KivoSaveModels()` writes models to a file of R, `KivoLoadModels()` brings them back. Datasets that are open stay as
#' they are.
#' @param models the names of the models
#' @param file the path of the file
#' @examples
#' cars_model <- lm(dist ~ speed, cars)
#' file <- file.path(tempdir(), "models.RData")
#' KivoSaveModels("cars_model", file)
#' KivoLoadModels(file)
KivoSaveModels <- function(models, file) {
  marked <- lapply(mget(models, globalenv()), `attr<-`, "KivoModel", TRUE)
  replace_file(file, "RData", function(new) save(list = models, file = new, envir = list2env(marked)))
  message("Saved ", toString(models), " in ", file)
}

#' @rdname KivoSaveModels
# The attribute "KivoModel" tells models from whatever else such a file may hold.
KivoLoadModels <- function(file) {
  objects <- stored_objects(file)
  if (holds_promise(objects)) stop("The file holds code in place of models.", call. = FALSE)
  functions <- vapply(objects, is.function, NA)
  taken <- vapply(names(objects), function(name) is.data.frame(get0(name, globalenv(), inherits = FALSE)), NA)
  loaded <- objects[!functions & !taken]
  is_model <- vapply(loaded, function(object) !is.null(attr(object, "KivoModel")), NA)
  list2env(lapply(loaded, `attr<-`, "KivoModel", NULL), globalenv())
  message("The following models (separated by comma) are loaded from the file: ", toString(names(loaded)[is_model]))
  if (any(taken)) message("Not loaded, because datasets are called so: ", toString(names(objects)[taken]))
  if (any(functions)) message("Not loaded, because they are functions: ", toString(names(objects)[functions]))
  invisible(names(loaded))
}

# The objects that `save()` wrote. `load()` would make variables of them, and a promise run its code when looked at.
stored_objects <- function(file) {
  connection <- gzfile(file, "rb")
  on.exit(close(connection))
  if (!readChar(connection, 5, useBytes = TRUE) %in% c("RDX2\n", "RDX3\n", "RDA2\n", "RDA3\n")) {
    stop("\"", basename(file), "\" is no file of models.", call. = FALSE)
  }
  as.list(unserialize(connection))
}
