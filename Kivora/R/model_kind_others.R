# Kinds with little of their own: caret::knn3(), kernlab::ksvm(), earth::earth(), glmnet::glmnet() and loess().

predictions.knn3 <- function(model, data) {
  likeliest(stats::predict(model, data, type = "prob"), levels(model$learn$y), data)
}

fitted_columns.knn3 <- function(model) colnames(model$learn$X)

# Its predict() is one of S4, which only the package itself finds. It goes by the places of the columns.
predictions.ksvm <- function(model, data) {
  known <- kernlab::xmatrix(model)
  columns <- colnames(if (is.list(known)) known[[1]] else known)
  terms <- model@terms
  new <- if (is.null(terms)) as.matrix(data[columns]) else stats::model.matrix(stats::delete.response(terms), data)
  if (!setequal(colnames(new), columns)) {
    stop("This kind of model needs factors with the same levels as in the data that it was fitted to.", call. = FALSE)
  }
  new <- new[, columns, drop = FALSE]
  chances <- if (length(kernlab::prob.model(model)[[1]])) kernlab::predict(model, new, type = "probabilities")
  list(values = kernlab::predict(model, new), chances = chances)
}

formula_of.ksvm <- function(model) formula_of(model@terms)

predictions.earth <- function(model, data) {
  if (is.null(model$levels)) return(NextMethod())
  list(values = factor(stats::predict(model, data, type = "class"), model$levels))
}

known_columns.earth <- function(model) {
  if (is.null(model$terms)) utils::modifyList(only_numbers(model), noted_kinds(model)) else NextMethod()
}

fitted_columns.earth <- function(model) model$namesx

# Penalised regression has a path of models; the last has the least penalty. Tuning has chosen one.
predictions.glmnet <- function(model, data) {
  columns <- as.matrix(data[fitted_columns(model)])
  penalty <- model$lambdaOpt %||% min(model$lambda)
  values <- drop(stats::predict(model, columns, s = penalty, type = "response"))
  if (is.null(model$classnames)) list(values = values) else likeliest(values, model$classnames, data)
}

known_columns.glmnet <- function(model) only_numbers(model)

fitted_columns.glmnet <- function(model) rownames(if (is.list(model$beta)) model$beta[[1]] else model$beta)

rows_used.loess <- function(model) model$n
