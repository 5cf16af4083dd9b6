# Response surfaces: linear models with squares and interactions of numbers.

#' Fit a response surface
#'
#' Fits a linear model with squares and interactions of numbers. In its formula, `FO(a, b)` stands for a and b
#' themselves, `TWI(a, b)` for their interaction, `PQ(a, b)` for their squares, and `SO(a, b)` for all of these.
#' @param formula the model
#' @param data a data frame
#' @param na.action what to do with missing values, as in [lm()]
#' @examples
#' surface <- KivoDOESurface(mpg ~ SO(wt, hp), mtcars)
#' summary(surface)
KivoDOESurface <- function(formula, data, na.action = stats::na.exclude) {
  terms <- list(FO = first_order, TWI = two_way_interactions, PQ = pure_quadratic)
  formula[[3]] <- without_SO(formula[[3]])
  environment(formula) <- list2env(terms, parent = environment(formula))
  model <- stats::lm(formula, data, na.action = na.action)
  model$call <- call("lm", formula = formula, data = substitute(data))
  # Coefficients are called "a:b" rather than "TWI(a, b)a:b".
  terms <- attr(stats::terms(model), "term.labels")
  for (i in which(terms %in% names(model$model))) {
    columns <- colnames(model$model[[terms[i]]])
    if (!is.null(columns)) names(model$coefficients)[model$assign == i] <- columns
  }
  model
}

without_SO <- function(part) {
  if (!is.call(part)) return(part)
  if (!identical(part[[1]], quote(SO))) {
    part[-1] <- lapply(part[-1], without_SO)
    return(part)
  }
  calls <- lapply(c("FO", if (length(part) > 2) "TWI", "PQ"), function(name) {
    part[[1]] <- as.name(name)
    part
  })
  Reduce(function(left, right) call("+", left, right), calls)
}

first_order <- function(...) {
  columns <- cbind(...)
  colnames(columns) <- vapply(as.list(substitute(list(...)))[-1], deparse1, "")
  columns
}

pure_quadratic <- function(...) {
  columns <- cbind(...)^2
  colnames(columns) <- paste0(vapply(as.list(substitute(list(...)))[-1], deparse1, ""), "^2")
  columns
}

two_way_interactions <- function(...) {
  columns <- cbind(...)
  names <- vapply(as.list(substitute(list(...)))[-1], deparse1, "")
  pairs <- utils::combn(length(names), 2)
  products <- columns[, pairs[1, ], drop = FALSE] * columns[, pairs[2, ], drop = FALSE]
  colnames(products) <- paste(names[pairs[1, ]], names[pairs[2, ]], sep = ":")
  products
}

#' Test whether a model fits
#'
#' Splits what an analysis of variance leaves over: repeated runs show the pure error, the rest is the model's lack of
#' fit.
#' @param model a linear model
#' @examples
#' KivoDOELackOfFit(lm(dist ~ speed, cars))
KivoDOELackOfFit <- function(model) {
  table <- as.data.frame(stats::anova(model))
  runs <- do.call(paste, as.data.frame(stats::model.matrix(model)))
  values <- stats::model.response(stats::model.frame(model))
  pure <- c(length(runs) - length(unique(runs)), sum((values - stats::ave(values, runs))^2))
  rest <- unlist(table["Residuals", 1:2], use.names = FALSE) - pure
  if (pure[1] > 0 && rest[1] > 0) {
    f <- (rest[2] / rest[1]) / (pure[2] / pure[1])
    table["Lack of fit", ] <- c(rest, rest[2] / rest[1], f, stats::pf(f, rest[1], pure[1], lower.tail = FALSE))
    table["Pure error", ] <- c(pure, pure[2] / pure[1], NA, NA)
  }
  structure(table, heading = "Analysis of variance", class = c("anova", "data.frame"))
}
